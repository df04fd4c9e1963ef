/*
 * Builds the data for the console's previews from a snapshot and the separately requested preview
 * models. Each enabled output gets its description, a state with a tone, and a picture, while each
 * phone shown gets a model or null. Live outputs use their own model from the snapshot and others
 * prefer the requested one. A blackout clears the captions on outputs and empties the phones.
 * Nothing in the snapshot is modified.
 */
import type { ProjectionRendererModel } from "@lanternquill/projection-core/display/renderer-model";
import { resolveOutputCanvas } from "@lanternquill/projection-core/settings/output-setup";
import type {
  OperatorPreviewContent,
  OperatorProjectionOutputPreview,
} from "@lanternquill/shared-ui/operator-console/console-records";
import { getDozCopy } from "@lanternquill/shared-ui/operator-console/copy/doz-copy";
import type { ProjectionOutputRuntime } from "../../../../common/contract/controller-projection";
import type { DodazezevSnapshot } from "../../../../common/contract/controller-snapshot";
import { type DodazezevCopy, dodazezevCopy } from "../../../../common/texts/dodazezev-copy";
import { findExpectedDisplay } from "../../outputs/display-selection";
import { outputName } from "../../outputs/output-name";
import type { PortablePreview } from "./use-portable-preview";

type PreviewContentMoment = {
  readonly snapshot: DodazezevSnapshot;
  readonly isLive: boolean;
  readonly isBlackout: boolean;
  /** Number of phones shown. */
  readonly screens: number;
  readonly portablePreview: PortablePreview;
};

/** Content of the console's previews: the outputs' own pictures in a live show, otherwise the requested ones. */
export function previewContent(moment: PreviewContentMoment): OperatorPreviewContent {
  // Phones are looked up by position: with two screens the keys are `mobile-0` and `mobile-1`. A
  // model that hasn't been delivered becomes null, as does every phone during a blackout.
  const { snapshot, isBlackout, screens, portablePreview } = moment;
  const { locale, projection } = snapshot;
  const { projectionWindow, runtime } = getDozCopy(locale).projectionV1;
  const { models, failureCode } = portablePreview;
  const copy = dodazezevCopy(locale);
  return {
    projectionOutputs: projection.outputs
      .filter(({ enabled }) => enabled)
      .map((output) => ({
        ...describeOutput(output, locale),
        ...presentOutputState(output, snapshot.displays, copy),
        model: outputModel(output, moment),
      })),
    mobileModels: Array.from({ length: screens }, (_, phone) =>
      isBlackout ? null : (models.get(`mobile-${phone}`) ?? null),
    ),
    standbyText: projectionWindow.standbyShortText,
    testCardLabel: projectionWindow.testCardLabel,
    testCardText: projectionWindow.testCardText,
    error: failureCode && `${runtime.previewUnavailableTitle} · ${failureCode}`,
  };
}

function describeOutput({ outputId, language, settings }: ProjectionOutputRuntime, locale: string) {
  const profile = settings.preset.outputProfile;
  // The canvas size feeds the numbers as well as the texts: 1920 by 1080 gives the aspect ratio
  // "1920 / 1080" and ends the metadata with "1920 × 1080".
  const { width, height } = resolveOutputCanvas(settings);
  return {
    outputId,
    title: outputName(outputId, locale),
    language,
    profile,
    sourceWidth: width,
    sourceHeight: height,
    aspectRatio: `${width} / ${height}`,
    metadata: `${language} · ${profile} · ${width} × ${height}`,
  };
}

function presentOutputState(
  output: ProjectionOutputRuntime,
  displays: DodazezevSnapshot["displays"],
  copy: DodazezevCopy,
): Pick<OperatorProjectionOutputPreview, "state" | "stateTone"> {
  // The first match wins, so the order sets the priority. An overflow hides every other state, and
  // a recovery failure is reported before the plain "closed", because a failed output may be
  // closed as well and would otherwise look intended.
  const { open, viewportFit, recovery } = output;
  if (viewportFit === "overflow") return { state: copy.outputOverflow, stateTone: "danger" };
  if (recovery === "display_removed") {
    // A display that was unplugged stays black after its return until the operator opens the output again.
    const isAttached = findExpectedDisplay(output, displays) !== undefined;
    return { state: isAttached ? copy.outputFailed : copy.displayRemoved, stateTone: "danger" };
  }
  if (recovery === "output_failed") return { state: copy.outputFailed, stateTone: "danger" };
  if (!open) return { state: copy.outputClosed, stateTone: "muted" };
  // Reached only by open outputs. It has to precede the check for "fit", or an output that was
  // reopened black would be shown as ready.
  if (recovery === "output_reopened_black") return { state: copy.recoveryBlack, stateTone: "danger" };
  if (viewportFit === "fit") return { state: copy.ready, stateTone: "ready" };
  return { state: copy.notReady, stateTone: "warning" };
}

/**
 * Outside a live show, a missing preview has two meanings. Without a failure code the output's own
 * model is used as it is; with one, that model is reduced to a standby picture without text.
 */
function outputModel(
  { outputId, model }: ProjectionOutputRuntime,
  { isLive, isBlackout, portablePreview: { models, failureCode } }: PreviewContentMoment,
): ProjectionRendererModel {
  const preview = isLive ? model : models.get(outputId);
  // The blackout is applied to whichever model was found and falls back to the output's own, so it
  // also works while no preview is available.
  if (isBlackout) return withoutCaption(preview ?? model, "blackout");
  // Without a preview, the output's own picture could show another cue.
  return preview ?? (failureCode === null ? model : withoutCaption(model, "standby"));
}

function withoutCaption(
  model: ProjectionRendererModel,
  mode: "blackout" | "standby",
): ProjectionRendererModel {
  // Returns a copy, because the model belongs to the snapshot. Fields other than the mode and the
  // caption texts stay, so the preview keeps the rest of the output's look.
  return { ...model, mode, text: "", roleLabel: null, previousLine: null };
}
