import { DODAZEZEV_IPC } from "../../common/contract/channels";
import {
  type ProjectionOutputSnapshot,
  type ProjectionRenderAcknowledgement,
  ProjectionRenderAcknowledgementSchema,
} from "../../common/contract/projection-snapshot";
import type { Channel, RequestSender } from "../../shell/contract";
import type { NativeReadinessTracker } from "../show/readiness-tracker";
import type { DodazezevWindowManager } from "../windows/window-manager";

interface ProjectionRenderOptions {
  readonly channel: Pick<Channel, "handle">;
  readonly manager: Pick<
    DodazezevWindowManager,
    "getProjectionOutputId" | "getProjectionState" | "projectionSnapshot" | "broadcastControllerSnapshot"
  >;
  readonly readiness: Pick<NativeReadinessTracker, "recordViewportFit" | "recordRendererAcknowledgement">;
}

/** The outputs report the drawing of one step within a frame of each other. The console hears of them together. */
const GATHERING_MS = 16;

/** Answers what the projection windows ask for and report about their drawing. */
export function registerProjectionRenderIpc({ channel, manager, readiness }: ProjectionRenderOptions): void {
  /** What the sender's window should show at this moment; null when it is no open projection window. */
  const expectedSnapshot = (sender: RequestSender): ProjectionOutputSnapshot | null => {
    const outputId = manager.getProjectionOutputId(sender);
    const window = manager.getProjectionState().outputs.find((output) => output.outputId === outputId);
    return window?.displayId ? manager.projectionSnapshot(window.outputId, window.displayId) : null;
  };

  let isTellingController = false;
  const tellController = () => {
    if (isTellingController) return;
    isTellingController = true;
    setTimeout(() => {
      isTellingController = false;
      manager.broadcastControllerSnapshot();
    }, GATHERING_MS).unref();
  };

  channel.handle(DODAZEZEV_IPC.getProjectionSnapshot, (sender) => {
    const snapshot = expectedSnapshot(sender);
    if (!snapshot) throw new Error("Rejected untrusted projection snapshot IPC sender.");
    return snapshot;
  });

  channel.handle(DODAZEZEV_IPC.acknowledgeRender, (sender, argument) => {
    const acknowledgement = ProjectionRenderAcknowledgementSchema.safeParse(argument).data;
    const expected = acknowledgement && expectedSnapshot(sender);
    // The show has moved on since that drawing, and the window will acknowledge the next one.
    if (!expected || !matchesProjectionRenderAcknowledgement(expected, acknowledgement)) return;
    const { outputId, model } = expected;
    readiness.recordViewportFit(outputId, acknowledgement.viewportFit);
    if (acknowledgement.viewportFit === "fit") readiness.recordRendererAcknowledgement(outputId, model);
    tellController();
  });
}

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
