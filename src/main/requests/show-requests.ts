/*
 * Connects each show request to the function that carries it out and holds hardly any logic
 * itself. Plain functions pass the request straight on, while entries with `refuse` or `hold`
 * bring their own answer for turning it down. The handlers share one `show` and read it as
 * requests arrive.
 */
import { actionResult } from "../../common/contract/action-result";
import { SHOW_REQUESTS } from "../../common/contract/requests/show-requests";
import type { Shell } from "../../shell/contract";
import { dispatchOperatorAction } from "../show/actions/dispatcher";
import { restoreCachedPackage } from "../show/activation/cached-show";
import { currentSnapshot } from "../show/controller-snapshot";
import { answerCueSearchRequest, CUE_SEARCH_REFUSALS } from "../show/cue-search/cue-search-request";
import { cancelQuit, confirmQuit } from "../show/quit";
import type { ShowState } from "../show/show-state";
import type { AnswerController } from "./answer";
import { closeProjection, openProjection } from "./projection-requests";

interface RequestHandlerOptions {
  readonly answer: AnswerController;
  readonly application: Shell["application"];
  readonly show: ShowState;
}

/** Answers the controller window's requests about the show, its outputs and quitting. */
export function registerIpcHandlers({ answer, application, show }: RequestHandlerOptions): void {
  answer(SHOW_REQUESTS, {
    getSnapshot: {
      // Throws because a snapshot has no form that could express a refusal.
      refuse: () => {
        throw new Error("Rejected untrusted snapshot IPC sender.");
      },
      handle: () => currentSnapshot(show),
    },
    openCachedPackage: (request) => restoreCachedPackage(show, request),
    // Passes no id. While a show is open, this is answered with `invalid_request`.
    retryLocalCache: () => restoreCachedPackage(show),
    searchCues: {
      refuse: (reason) => CUE_SEARCH_REFUSALS[reason],
      hold: () => (show.activePackage ? null : CUE_SEARCH_REFUSALS.noShow),
      // Reads the show again instead of relying on `hold`, hence the fallback to null.
      handle: (request) => answerCueSearchRequest(show.activePackage?.verified ?? null, request),
    },

    openProjection: {
      // Only opening is held while the program quits; `closeProjection` has no such condition
      // here.
      hold: () => (show.quitDraining ? actionResult(false, "invalid_request") : null),
      handle: (request) => openProjection(show, request),
    },
    closeProjection: (request) => closeProjection(show, request),
    applyOperatorAction: (action) => dispatchOperatorAction(show, action),

    confirmQuit: () => confirmQuit(application, show),
    cancelQuit: () => cancelQuit(show),
  });
}
