/*
 * Turns the configured outputs and the session state into the objects that the projection windows
 * and the controller read. A projection window gets one output, looked up by its id and checked
 * against the shared schema. The controller gets the whole list, joined by `outputId` with the
 * state of the windows, and a reduced view of the session state. The functions keep no state, so
 * each result depends on the arguments alone.
 */
import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type { ProjectionV1State } from "@lanternquill/projection-core/session/state";
import { resolveOutputCanvas } from "@lanternquill/projection-core/settings/output-setup";
import type {
  ControllerProjection,
  ProjectionOutputRuntime,
} from "../../common/contract/controller-projection";
import {
  type ProjectionOutputSnapshot,
  ProjectionOutputSnapshotSchema,
} from "../../common/contract/projection-snapshot";
import type { OutputRuntimeSnapshot } from "../windows/output-runtime-registry";
import type { ConfiguredOutputModel } from "./output-models";

/** Everything that a projection window draws. The window manager adds the state of the window itself. */
export function buildProjectionOutputSnapshot({
  outputId,
  displayId,
  outputs,
  locale,
  revision,
  quickControlsEnabled,
  showLive,
}: {
  readonly outputId: ProjectionOutputId;
  readonly displayId: string;
  readonly outputs: readonly ConfiguredOutputModel[];
  readonly locale: string;
  readonly revision: number;
  readonly quickControlsEnabled: boolean;
  readonly showLive: boolean;
}): ProjectionOutputSnapshot {
  // An id without a configured output throws, so no half-filled snapshot is built.
  const output = outputs.find((candidate) => candidate.outputId === outputId);
  if (!output) throw new Error("Projection output is absent from the active package.");
  const { model, settings } = output;
  const { preset, setup } = settings;
  const canvas = resolveOutputCanvas(settings);
  // `satisfies` checks the fields when compiling, `parse` checks the values at run time and throws
  // if one breaks the schema. The font size comes from the model, but its mode from the setup. The
  // fields fixed to false describe the window, which isn't known here.
  return ProjectionOutputSnapshotSchema.parse({
    outputId,
    displayId,
    locale,
    revision,
    sourceHeight: canvas.height,
    sourceWidth: canvas.width,
    quickControls: {
      enabled: quickControlsEnabled,
      fullscreen: false,
      fontSizeMode: setup.fontSizeMode,
      fontSizePx: model.visual.fontSizePx,
      offsetYPercent: setup.offsetYPercent,
      safeAreaGuideActive: model.safeAreaGuideActive,
      transparent: false,
      canBeTransparent: false,
      coversConsole: false,
      textColor: preset.textColor,
      liveLocked: showLive,
    },
    model,
  } satisfies ProjectionOutputSnapshot);
}

/**
 * The viewport is left out, so a caller that needs a full `ProjectionOutputRuntime` has to add it.
 */
type ControllerOutput = Omit<ProjectionOutputRuntime, "viewport" | "settings"> &
  Pick<ConfiguredOutputModel, "settings">;

/** The outputs in the controller snapshot: each model with the state of its window. */
export function presentControllerProjectionOutputs({
  outputs,
  runtime,
  viewportFit,
}: {
  readonly outputs: readonly ConfiguredOutputModel[];
  readonly runtime: readonly OutputRuntimeSnapshot[];
  readonly viewportFit: (outputId: ProjectionOutputId) => ProjectionOutputRuntime["viewportFit"];
}): readonly ControllerOutput[] {
  return outputs.map(({ settings, model, ...output }) => {
    // An output without a runtime entry counts as closed: `open` is false, `displayId` null and
    // `recovery` "none".
    const window = runtime.find(({ outputId }) => outputId === output.outputId);
    return {
      ...output,
      open: window?.open ?? false,
      displayId: window?.displayId ?? null,
      recovery: window?.recovery ?? "none",
      viewportFit: viewportFit(output.outputId),
      settings,
      model,
    };
  });
}

export function presentControllerProjectionState(
  state: ProjectionV1State,
): Pick<ControllerProjection, "blackoutActive" | "presentation" | "operatorOptions"> {
  const { blackoutActive, lowGlareMode, skipStageDirections, hideCharacterNames, showPreviousLine } = state;
  return {
    blackoutActive,
    presentation: presentationOf(state),
    operatorOptions: { lowGlareMode, skipStageDirections, hideCharacterNames, showPreviousLine },
  };
}

/**
 * The order of the checks is the precedence. With blackout and standby both active the result is
 * "blackout", with standby and test card it is "standby", and with none of them "cue".
 */
function presentationOf(state: ProjectionV1State): ControllerProjection["presentation"] {
  if (state.blackoutActive) return "blackout";
  if (state.standbyActive) return "standby";
  return state.testCardActive ? "test_card" : "cue";
}
