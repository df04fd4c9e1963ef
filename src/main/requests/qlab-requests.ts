import { QLAB_CHANGED_PUSH, QLAB_IPC } from "../../common/qlab/qlab-requests";
import type { ShellWindow } from "../../shell/contract";
import { type QlabCueLibrary, queryQlabCueLibrary, selectQlabCueLibraryRange } from "../qlab/cue-library";
import {
  discoverQlab,
  inspectPlacement,
  listStages,
  prepareCues,
  sendCues,
  updatePlaced,
} from "../qlab/workspace/authoring-requests";
import type { QlabWorkspaceService } from "../qlab/workspace/workspace-service";
import { accessibilityCaptionLineIds } from "../show/cue-search/cue-search";
import type { ShowState } from "../show/show-state";
import { sendToHealthyRenderer } from "../windows/window-manager";
import type { AnswerController } from "./answer";

interface QlabRequestOptions {
  readonly answer: AnswerController;
  readonly show: ShowState;
  readonly workspace: QlabWorkspaceService;
}

/** Answers what the controller window asks about QLab, and tells it of every change from its first question on. */
export function registerQlabIpc({ answer, show, workspace }: QlabRequestOptions): void {
  const hold = followController(show, workspace);
  const orElse = <Reply>(invalidRecord: () => Reply) => ({
    hold,
    refuse: (reason: "sender" | "record") =>
      reason === "sender" ? fail("Rejected untrusted QLab sender.") : invalidRecord(),
  });
  const orFail = orElse(() => fail("The QLab request is invalid."));

  answer(
    QLAB_IPC.getSnapshot,
    () => {
      workspace.reconcile();
      return workspace.snapshot();
    },
    orFail,
  );
  answer(QLAB_IPC.input, (action) => workspace.act(action), orFail);

  const orNull = orElse(() => null);
  answer(QLAB_IPC.queryLibrary, (query) => inLibrary(show, queryQlabCueLibrary, query), orNull);
  answer(QLAB_IPC.selectRange, (range) => inLibrary(show, selectQlabCueLibraryRange, range), orNull);

  answer(QLAB_IPC.discoverTargets, () => discoverQlab(workspace), orFail);
  answer(QLAB_IPC.inspectPlacement, (request) => inspectPlacement(workspace, request), orFail);
  answer(QLAB_IPC.listStages, (id) => listStages(workspace, id), orFail);
  answer(QLAB_IPC.updatePlaced, (request) => updatePlaced(workspace, request), orFail);
  answer(QLAB_IPC.prepare, (request) => prepareCues(workspace, request), orFail);
  answer(QLAB_IPC.execute, (planId) => sendCues(workspace, planId), orFail);
  answer(QLAB_IPC.cancel, (planId) => workspace.authoring.cancel(planId), orFail);

  const { nativeDrag } = workspace;
  const orNoDrag = orElse(() => ({
    ...nativeDrag.state,
    status: "unavailable" as const,
    code: "failed",
  }));
  answer(QLAB_IPC.prepareDrag, (request) => nativeDrag.prepare(request), orNoDrag);
  const orNotMounted = orElse(() => false);
  answer(
    QLAB_IPC.mountDrag,
    (mount) => {
      const { controllerWindow } = show.windows;
      return controllerWindow !== null && nativeDrag.mount(mount, controllerWindow);
    },
    orNotMounted,
  );
  answer(QLAB_IPC.clearDrag, (transferId) => nativeDrag.clear(transferId), orFail);
}

function fail(message: string): never {
  throw new Error(message);
}

/** To be called for each request of the controller. The loss of its window ends what it had begun in QLab. */
function followController(show: ShowState, workspace: QlabWorkspaceService): () => null {
  let controller: ShellWindow | null = null;
  const endWork = (reason: string) => {
    // Nothing is begun during a live show, and its captions follow the next GO whether there is a console or not.
    if (!show.showLive) workspace.invalidate(reason);
  };
  let told = "";
  workspace.onChanged((snapshot) => {
    // Each cue has QLab's state looked at, and the console would draw itself anew for nothing.
    const news = JSON.stringify(snapshot);
    if (!controller || news === told) return;
    told = news;
    sendToHealthyRenderer(controller, QLAB_CHANGED_PUSH.name, snapshot);
  });
  return () => {
    if (workspace.isDisposed) return fail("Rejected untrusted QLab sender.");
    const { controllerWindow: window } = show.windows;
    if (!window) return fail("QLab controller unavailable.");
    if (window === controller) return null;
    workspace.nativeDrag.dispose();
    controller = window;
    told = "";
    window.page.on("processGone", () => {
      if (controller === window) endWork("renderer_unavailable");
    });
    window.on("closed", () => {
      if (controller !== window) return;
      controller = null;
      workspace.nativeDrag.dispose();
      endWork("controller_closed");
    });
    return null;
  };
}

function inLibrary<Question, Found>(
  show: ShowState,
  find: (library: QlabCueLibrary, question: Question) => Found | null,
  question: Question,
): Found | null {
  const library = cueLibrary(show);
  return library && find(library, question);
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
