import type { ProjectionRendererModel } from "@lanternquill/projection-core/display/renderer-model";
import { useEffect, useEffectEvent, useState } from "react";
import type { ControllerBridge } from "../../../common/contract/controller-bridge";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { projectionPreviewFailureCode } from "../../../common/texts/action-failures";
import type { PreviewSettings } from "./use-console-preview";

/** The pictures that the main process has drawn for the previews. */
export type PortablePreview = {
  /** By output, or by phone: "mobile-0" is the first. */
  readonly models: ReadonlyMap<string, ProjectionRendererModel>;
  /** The support code of the first picture that is missing. */
  readonly failureCode: string | null;
};

const NO_PREVIEW: PortablePreview = { models: new Map(), failureCode: null };

type PreviewBridge = Pick<ControllerBridge, "getProjectionSettingsPreview">;

type PreviewMoment = {
  readonly snapshot: DodazezevSnapshot;
  readonly settings: PreviewSettings;
  /** The cue that the console shows, from 0. */
  readonly currentIndex: number | null;
  readonly isBlackout: boolean;
};

/**
 * Asks for the pictures that no output shows: those of a cue before the show is live, and those of the phones. A
 * batch is shown when all of it has come, so that no preview is left behind at an older cue.
 */
export function usePortablePreview(bridge: PreviewBridge, moment: PreviewMoment): PortablePreview {
  const [preview, setPreview] = useState(NO_PREVIEW);
  const request = useEffectEvent(() => requestPreviews(bridge, moment));
  // biome-ignore lint/correctness/useExhaustiveDependencies: every snapshot is a new object, so only values count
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

/** Everything that the previews depend on. */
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

type PreviewAnswer = {
  readonly key: string;
  /** Null when the request itself failed. */
  readonly result: Awaited<ReturnType<PreviewBridge["getProjectionSettingsPreview"]>> | null;
};

function requestPreviews(
  bridge: PreviewBridge,
  { snapshot, settings, currentIndex, isBlackout }: PreviewMoment,
): readonly Promise<PreviewAnswer>[] {
  const { package: activePackage, phase, projection } = snapshot;
  if (!activePackage || currentIndex === null || isBlackout) return [];
  const answer = async (key: string, request: ReturnType<PreviewBridge["getProjectionSettingsPreview"]>) => ({
    key,
    result: await request.catch(() => null),
  });

  const enabled = projection.outputs.filter((output) => output.enabled);
  if (settings.previewSurfaceMode === "projection") {
    if (phase === "live") return [];
    return enabled.map(({ outputId }) =>
      answer(outputId, bridge.getProjectionSettingsPreview(outputId, currentIndex)),
    );
  }
  const primary = enabled[0] ?? projection.outputs[0];
  if (!primary) return [];
  const { languages } = activePackage;
  return Array.from({ length: settings.screens }, (_, phone) => {
    const language = settings.screenLangs[phone] || languages[phone] || languages[0];
    return answer(
      `mobile-${phone}`,
      bridge.getProjectionSettingsPreview(
        ...([primary.outputId, currentIndex, "mobile", "cue", false, false, language] as const),
      ),
    );
  });
}

function collectPreviews(answers: readonly PreviewAnswer[]): PortablePreview {
  const models = new Map<string, ProjectionRendererModel>();
  for (const { key, result } of answers) if (result?.ok) models.set(key, result.preview.model);
  const failed = answers.find(({ result }) => !result?.ok);
  if (!failed) return { models, failureCode: null };
  const code = projectionPreviewFailureCode(failed.result, "console");
  return { models, failureCode: models.size > 0 ? `${code}_PARTIAL` : code };
}
