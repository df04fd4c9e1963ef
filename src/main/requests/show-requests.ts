import { actionResult } from "../../common/contract/action-result";
import { DODAZEZEV_IPC } from "../../common/contract/requests/controller-requests";
import type { Shell } from "../../shell/contract";
import { dispatchOperatorAction } from "../show/actions/dispatcher";
import { restoreCachedPackage } from "../show/activation/cached-show";
import { currentSnapshot } from "../show/controller-snapshot";
import { answerCueSearchRequest, CUE_SEARCH_REFUSALS } from "../show/cue-search/cue-search-request";
import { cancelQuit, confirmQuit } from "../show/quit";
import type { ShowState } from "../show/show-state";
import type { DodazezevWindowManager } from "../windows/window-manager";
import type { AnswerController } from "./answer";
import { closeProjection, openProjection } from "./projection-requests";

interface RequestHandlerOptions {
  readonly answer: AnswerController;
  readonly application: Shell["application"];
  readonly show: ShowState;
  readonly windows: DodazezevWindowManager;
}

/** Answers the controller window's requests about the show, its outputs and the end of the program. */
export function registerIpcHandlers({ answer, application, show, windows }: RequestHandlerOptions): void {
  answer(DODAZEZEV_IPC.openCachedPackage, (request) => restoreCachedPackage(show, request));
  answer(DODAZEZEV_IPC.retryLocalCache, () => restoreCachedPackage(show));

  answer(DODAZEZEV_IPC.getSnapshot, () => currentSnapshot(show), {
    refuse: () => {
      throw new Error("Rejected untrusted snapshot IPC sender.");
    },
  });
  answer(
    DODAZEZEV_IPC.searchCues,
    (request) => answerCueSearchRequest(show.activePackage?.verified ?? null, request),
    {
      refuse: (reason) => CUE_SEARCH_REFUSALS[reason],
      hold: () => (show.activePackage ? null : CUE_SEARCH_REFUSALS.noShow),
    },
  );

  answer(DODAZEZEV_IPC.openProjection, (request) => openProjection(show, windows, request), {
    hold: () => (show.quitDraining ? actionResult(false, "invalid_request") : null),
  });
  answer(DODAZEZEV_IPC.applyOperatorAction, (action) => dispatchOperatorAction(show, action));
  answer(DODAZEZEV_IPC.closeProjection, (request) => closeProjection(show, windows, request));

  answer(DODAZEZEV_IPC.confirmQuit, () => confirmQuit(application, show));
  answer(DODAZEZEV_IPC.cancelQuit, () => cancelQuit(show));
}
