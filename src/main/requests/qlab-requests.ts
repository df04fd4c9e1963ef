/*
 * Connects the controller window's QLab requests to the workspace, the cue library and the native
 * drag. Each entry joins a handler to a shared hold step and to its own reply for an invalid
 * record: an error, null, false or an unavailable drag state. The hold step remembers which window
 * is the controller, and this memory also decides where workspace changes are pushed. So no push
 * goes out before a first request has named a window, and losing that window ends its drag and,
 * outside a live show, its work.
 */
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

/** Answers the controller window's requests about QLab. After the first one, the window is updated at every change. */
export function registerQlabIpc({ answer, show, workspace }: QlabRequestOptions): void {
  const hold = followController(show, workspace);
  // An untrusted sender gets an error from each request built here. Only the reply to a malformed
  // record differs, so it is passed in as a function and evaluated when needed.
  const orElse = <Reply>(replyToInvalidRecord: () => Reply) => ({
    hold,
    refuse: (reason: "sender" | "record") =>
      reason === "sender" ? fail("Rejected untrusted QLab sender.") : replyToInvalidRecord(),
  });
  const orFail = orElse(() => fail("The QLab request is invalid."));
  const orNull = orElse(() => null);
  const { nativeDrag } = workspace;

  answer(QLAB_IPC, {
    getSnapshot: {
      ...orFail,
      // The reconciliation comes first, so that the reply includes what it changed.
      handle: () => {
        workspace.reconcile();
        return workspace.snapshot();
      },
    },
    input: { ...orFail, handle: (action) => workspace.act(action) },

    queryLibrary: { ...orNull, handle: (query) => inLibrary(show, queryQlabCueLibrary, query) },
    selectRange: { ...orNull, handle: (range) => inLibrary(show, selectQlabCueLibraryRange, range) },

    discoverTargets: { ...orFail, handle: () => discoverQlab(workspace) },
    inspectPlacement: { ...orFail, handle: (request) => inspectPlacement(workspace, request) },
    listStages: { ...orFail, handle: (id) => listStages(workspace, id) },
    updatePlaced: { ...orFail, handle: (request) => updatePlaced(workspace, request) },
    prepare: { ...orFail, handle: (request) => prepareCues(workspace, request) },
    execute: { ...orFail, handle: (planId) => sendCues(workspace, planId) },
    cancel: { ...orFail, handle: (planId) => workspace.authoring.cancel(planId) },

    prepareDrag: {
      ...orElse(() => ({ ...nativeDrag.state, status: "unavailable" as const, code: "failed" })),
      handle: (request) => nativeDrag.prepare(request),
    },
    mountDrag: {
      ...orElse(() => false),
      // A mount needs a window to attach to. Without a controller window the answer is false, the
      // same as for an invalid record.
      handle: (mount) => {
        const { controllerWindow } = show.windows;
        return controllerWindow !== null && nativeDrag.mount(mount, controllerWindow);
      },
    },
    clearDrag: { ...orFail, handle: (transferId) => nativeDrag.clear(transferId) },
  });
}

function fail(message: string): never {
  throw new Error(message);
}

/**
 * Returns a function to be called for each request of the controller window. When that window is lost, its work in QLab
 * ends.
 */
function followController(show: ShowState, workspace: QlabWorkspaceService): () => null {
  let controller: ShellWindow | null = null;
  const endWork = (reason: string) => {
    // During a live show no work is in progress, and captions follow QLab's GO even without a console.
    if (!show.showLive) workspace.invalidate(reason);
  };
  // The last state pushed to the current controller, as JSON. It is emptied when another window
  // takes over, so that an unchanged state still reaches the new window.
  let sent = "";
  workspace.onChanged((snapshot) => {
    // QLab's state is checked at every cue. Without this comparison, the console would redraw each time.
    const json = JSON.stringify(snapshot);
    if (!controller || json === sent) return;
    sent = json;
    sendToHealthyRenderer(controller, QLAB_CHANGED_PUSH.name, snapshot);
  });
  // Returning null lets the request go on, while fail throws and stops it. A known window leaves
  // early, so its listeners are attached once and not again at each request.
  return () => {
    if (workspace.isDisposed) return fail("Rejected untrusted QLab sender.");
    const { controllerWindow: window } = show.windows;
    if (!window) return fail("QLab controller unavailable.");
    if (window === controller) return null;
    // A drag prepared for the previous window must not outlive it, so it is disposed before the
    // new window becomes the controller.
    workspace.nativeDrag.dispose();
    controller = window;
    sent = "";
    window.page.on("processGone", () => {
      // Listeners of a replaced window stay attached. Comparing with the current controller keeps
      // a late event of the old window from ending the new one's work.
      if (controller === window) endWork("renderer_unavailable");
    });
    window.on("closed", () => {
      if (controller !== window) return;
      // Cleared before the work ends, so that a change caused by ending it is not pushed to the
      // closed window.
      controller = null;
      workspace.nativeDrag.dispose();
      endWork("controller_closed");
    });
    return null;
  };
}

/**
 * Null means either that no show is open or that the search itself found nothing. The caller can't
 * tell the two apart.
 */
function inLibrary<Question, Found>(
  show: ShowState,
  find: (library: QlabCueLibrary, question: Question) => Found | null,
  question: Question,
): Found | null {
  const library = cueLibrary(show);
  return library && find(library, question);
}

/**
 * Built anew for each question from the show that is open at that moment, so an answer can't mix
 * cues of an earlier package with a later revision.
 */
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
