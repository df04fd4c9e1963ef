import type { ProjectionRendererModel } from "@lanternquill/projection-core/display/renderer-model";
import { useEffect, useEffectEvent, useState } from "react";
import type { DodazezevSnapshot } from "../../../../common/contract/controller-snapshot";
import { askPreview, type PreviewAnswer, type PreviewBridge, type PreviewQuestion } from "../../ask-preview";
import type { PreviewSettings } from "./use-console-preview";

/** Preview pictures that the main process has prepared for the console. */
export type PortablePreview = {
  /** Keyed by output id, or by phone: "mobile-0" is the first phone. */
  readonly models: ReadonlyMap<string, ProjectionRendererModel>;
  /** Support code of the first picture that failed. */
  readonly failureCode: string | null;
};

const NO_PREVIEW: PortablePreview = { models: new Map(), failureCode: null };

type PreviewMoment = {
  readonly snapshot: DodazezevSnapshot;
  readonly settings: PreviewSettings;
  /** Index of the cue that the console shows. */
  readonly currentIndex: number | null;
  readonly isBlackout: boolean;
};

/**
 * Requests the pictures that no output shows: those of a cue before the show is live, and those of the phones. A batch
 * is only shown once it is complete, so that no preview stays behind at an older cue.
 */
export function usePortablePreview(bridge: PreviewBridge, moment: PreviewMoment): PortablePreview {
  const [preview, setPreview] = useState(NO_PREVIEW);
  const request = useEffectEvent(() => requestPreviews(bridge, moment));
  // biome-ignore lint/correctness/useExhaustiveDependencies: compares by value, because every snapshot is a new object
  useEffect(() => {
    let isCurrent = true;
    const requests = request();
    if (requests.length === 0) setPreview(NO_PREVIEW);
    else {
      void Promise.all(requests).then((answers) => {
        if (isCurrent) setPreview(collectPreviews(answers));
      });
    }
    return () => {
      isCurrent = false;
    };
  }, [previewInputs(moment)]);
  return preview;
}

/** Key of everything that the previews depend on. */
function previewInputs({ snapshot, settings, currentIndex, isBlackout }: PreviewMoment): string {
  const { package: activePackage, phase, projection } = snapshot;
  const { previewSurfaceMode, screens, screenLangs } = settings;
  const outputs = projection.outputs
    .filter(({ enabled }) => enabled)
    .map(({ outputId, settings: { preset, setup } }) => [outputId, preset, setup]);
  return JSON.stringify([
    ...[activePackage?.packageId, activePackage?.revisionId, phase, currentIndex, isBlackout],
    ...[previewSurfaceMode, screens, screenLangs, projection.operatorOptions, outputs],
  ]);
}

type KeyedAnswer = PreviewAnswer & { readonly key: string };

function requestPreviews(
  bridge: PreviewBridge,
  { snapshot, settings, currentIndex, isBlackout }: PreviewMoment,
): readonly Promise<KeyedAnswer>[] {
  const { package: activePackage, phase, projection } = snapshot;
  if (!activePackage || currentIndex === null || isBlackout) return [];
  const answer = async (key: string, question: PreviewQuestion) => ({
    key,
    ...(await askPreview(bridge, "console", question)),
  });

  const enabled = projection.outputs.filter((output) => output.enabled);
  if (settings.previewSurfaceMode === "projection") {
    if (phase === "live") return [];
    return enabled.map(({ outputId }) => answer(outputId, { outputId, target: currentIndex }));
  }
  const primary = enabled[0] ?? projection.outputs[0];
  if (!primary) return [];
  const { languages } = activePackage;
  return Array.from({ length: settings.screens }, (_, phone) => {
    const language = settings.screenLangs[phone] || languages[phone] || languages[0];
    const { outputId } = primary;
    return answer(`mobile-${phone}`, { outputId, target: currentIndex, contentLane: "mobile", language });
  });
}

function collectPreviews(answers: readonly KeyedAnswer[]): PortablePreview {
  const models = new Map<string, ProjectionRendererModel>();
  for (const { key, preview } of answers) if (preview) models.set(key, preview.model);
  const code = answers.find(({ failureCode }) => failureCode !== null)?.failureCode ?? null;
  return { models, failureCode: code && models.size > 0 ? `${code}_PARTIAL` : code };
}
