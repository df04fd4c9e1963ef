import {
  QLAB_IPC,
  QlabInputActionSchema,
  QlabLibraryQuerySchema,
  QlabLibraryRangeSchema,
  QlabPlanIdSchema,
} from "../../common/qlab/window-contract";
import type { RequestSender, Shell, ShellWindow } from "../../shell/contract";
import { type QlabCueLibrary, queryQlabCueLibrary, selectQlabCueLibraryRange } from "../qlab/cue-library";
import {
  discoverQlab,
  inspectPlacement,
  listStages,
  prepareCues,
  prepareDrag,
  type SavedWorkspaces,
  sendCues,
  updatePlaced,
} from "../qlab/workspace/authoring-requests";
import type { QlabWorkspaceService } from "../qlab/workspace/workspace-service";
import { accessibilityCaptionLineIds } from "../show/cue-search/cue-search";
import type { ShowState } from "../show/show-state";
import { sendToHealthyRenderer } from "../windows/window-manager";

interface QlabRequestOptions {
  readonly channel: Shell["channel"];
  readonly show: ShowState;
  readonly workspace: QlabWorkspaceService;
  readonly savedWorkspaces: SavedWorkspaces;
}

/** Answers what the controller window asks about QLab, and tells it of every change from its first question on. */
export function registerQlabIpc({ channel, show, workspace, savedWorkspaces }: QlabRequestOptions): void {
  const trustSender = followController(show, workspace);
  const handle = (name: string, answer: (argument: unknown) => unknown) =>
    channel.handle(name, (sender, argument) => {
      trustSender(sender);
      return answer(argument);
    });

  handle(QLAB_IPC.snapshot, () => {
    workspace.reconcile();
    return workspace.snapshot();
  });
  handle(QLAB_IPC.input, (argument) => workspace.act(QlabInputActionSchema.parse(argument)));

  handle(QLAB_IPC.library, (argument) => {
    const query = QlabLibraryQuerySchema.safeParse(argument).data;
    const library = cueLibrary(show);
    return query && library ? queryQlabCueLibrary(library, query) : null;
  });
  handle(QLAB_IPC.range, (argument) => {
    const range = QlabLibraryRangeSchema.safeParse(argument).data;
    const library = cueLibrary(show);
    return range && library ? selectQlabCueLibraryRange(library, range) : null;
  });

  handle(QLAB_IPC.discover, () => discoverQlab(workspace));
  handle(QLAB_IPC.inspect, (argument) => inspectPlacement(workspace, argument));
  handle(QLAB_IPC.stages, (argument) => listStages(workspace, savedWorkspaces, argument));
  handle(QLAB_IPC.updatePlaced, (argument) => updatePlaced(workspace, argument));
  handle(QLAB_IPC.prepare, (argument) => prepareCues(workspace, argument));
  handle(QLAB_IPC.execute, (argument) => sendCues(workspace, argument));
  handle(QLAB_IPC.cancel, (argument) =>
    workspace.authoring.cancel(QlabPlanIdSchema.optional().parse(argument ?? undefined)),
  );

  handle(QLAB_IPC.prepareDrag, () => prepareDrag(workspace));
  // A drag is never prepared yet, so there is nothing to mount or to clear.
  handle(QLAB_IPC.mountDrag, () => false);
  handle(QLAB_IPC.clearDrag, (argument) => {
    QlabPlanIdSchema.optional().parse(argument ?? undefined);
  });
}

/** Gives the check of who sent a request. The loss of the window ends what it had begun in QLab. */
function followController(show: ShowState, workspace: QlabWorkspaceService) {
  let controller: ShellWindow | null = null;
  workspace.onChanged((snapshot) => {
    if (controller) sendToHealthyRenderer(controller, QLAB_IPC.changed, snapshot);
  });
  return (sender: RequestSender): void => {
    if (workspace.isDisposed || !show.windows.isTrustedSender(sender, "controller")) {
      throw new Error("Rejected untrusted QLab sender.");
    }
    const { controllerWindow: window } = show.windows;
    if (!window) throw new Error("QLab controller unavailable.");
    if (window === controller) return;
    controller = window;
    window.page.on("processGone", () => {
      if (controller === window) workspace.invalidate("renderer_unavailable");
    });
    window.on("closed", () => {
      if (controller !== window) return;
      controller = null;
      workspace.invalidate("controller_closed");
    });
  };
}

function cueLibrary({ activePackage }: ShowState): QlabCueLibrary | null {
  if (!activePackage) return null;
  const { manifest, cues, payload } = activePackage.verified;
  return {
    packageId: manifest.packageId,
    sourceRevisionId: manifest.source.revisionId,
    cues: cues.cues,
    accessibilityLineIds: accessibilityCaptionLineIds(payload),
  };
}
