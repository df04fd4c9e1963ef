/*
 * Gives each projection window the picture it should show and takes its report once it has drawn
 * it. Both requests start from the manager's present state, so a report counts only if it
 * describes what the output should show at that moment. An accepted report goes to the readiness
 * tracker first, and the tracker then decides whether the console is updated now or after the
 * other outputs.
 */
import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type {
  ProjectionOutputSnapshot,
  ProjectionRenderAcknowledgement,
} from "../../common/contract/projection-snapshot";
import { PROJECTION_DRAWING_REQUESTS } from "../../common/contract/requests/projection-window-requests";
import type { NativeReadinessTracker } from "../show/readiness/readiness-tracker";
import type { DodazezevWindowManager } from "../windows/window-manager";
import type { AnswerProjection } from "./answer";

interface ProjectionRenderOptions {
  readonly answerProjection: AnswerProjection;
  readonly manager: Pick<
    DodazezevWindowManager,
    | "getProjectionState"
    | "projectionSnapshot"
    | "broadcastControllerSnapshot"
    | "broadcastControllerAfterOutputs"
  >;
  readonly readiness: Pick<
    NativeReadinessTracker,
    "viewportFit" | "recordViewportFit" | "recordRendererAcknowledgement"
  >;
}

/** Answers the projection windows' requests for their picture, and receives their reports about it. */
export function registerProjectionRenderIpc({
  answerProjection,
  manager,
  readiness,
}: ProjectionRenderOptions): void {
  /** What the output's window should show now, or null if it has just been closed. */
  const expectedSnapshot = (outputId: ProjectionOutputId): ProjectionOutputSnapshot | null => {
    const window = manager.getProjectionState().outputs.find((output) => output.outputId === outputId);
    return window?.displayId ? manager.projectionSnapshot(window.outputId, window.displayId) : null;
  };

  // Closed outputs are passed over, since they will never report. With "main" reported and
  // "screen-b" open but pending, the result is false; once "screen-b" closes, it is true.
  const hasEveryOutputPainted = () =>
    manager
      .getProjectionState()
      .outputs.every(({ outputId, open }) => !open || readiness.viewportFit(outputId) !== "pending");

  const acknowledge = (acknowledgement: ProjectionRenderAcknowledgement, askedBy: ProjectionOutputId) => {
    const expected = expectedSnapshot(askedBy);
    // The picture has changed since. The window will report the new one, too.
    if (!expected || !matchesProjectionRenderAcknowledgement(expected, acknowledgement)) return;
    const { outputId, model } = expected;
    // Recorded before the check below, which reads it back. Otherwise this output would still
    // count as pending and the last report could not trigger the update.
    readiness.recordViewportFit(outputId, acknowledgement.viewportFit);
    // A picture that overflows ends the waiting but is no proof that the cue was shown properly,
    // so only "fit" is acknowledged.
    if (acknowledgement.viewportFit === "fit") readiness.recordRendererAcknowledgement(outputId, model);
    // One update for all outputs.
    if (hasEveryOutputPainted()) manager.broadcastControllerSnapshot();
    else manager.broadcastControllerAfterOutputs();
  };

  const refuseSnapshot = () => {
    throw new Error("Rejected untrusted projection snapshot IPC sender.");
  };
  answerProjection(PROJECTION_DRAWING_REQUESTS, {
    getSnapshot: {
      refuse: refuseSnapshot,
      // A window that closed while asking has no expected picture and gets the same error as an
      // unknown sender.
      handle: (_, { outputId }) => expectedSnapshot(outputId) ?? refuseSnapshot(),
    },
    acknowledgeRender: {
      // A report needs no reply, so a refused one is dropped without an error in the window.
      refuse: () => undefined,
      handle: (acknowledgement, { outputId }) => acknowledge(acknowledgement, outputId),
    },
  });
}

/**
 * All three must agree. A report of revision 7 in mode "cue" at index 1 is turned down if the
 * output has since gone to "blackout", or if the revision is now 8.
 */
export function matchesProjectionRenderAcknowledgement(
  { revision, model }: ProjectionOutputSnapshot,
  acknowledgement: ProjectionRenderAcknowledgement,
): boolean {
  return (
    acknowledgement.revision === revision &&
    acknowledgement.mode === model.mode &&
    acknowledgement.cueIndex === model.debug.cueIndex
  );
}
