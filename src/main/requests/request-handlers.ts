/*
 * Registers the controller window's requests directly on the shell's channel. Most of them pass
 * through one wrapper, which checks the sender and answers with an action result; the snapshot and
 * the cue search reply in other forms and check the sender themselves. Arguments for opening a
 * package and for opening or closing an output are parsed here before the show is touched. The
 * work itself is done by functions that share the same show state.
 */
import { actionResult, type DodazezevActionResult } from "../../common/contract/action-result";
import { DODAZEZEV_IPC } from "../../common/contract/channels";
import {
  CloseProjectionRequestSchema,
  OpenCachedPackageRequestSchema,
  OpenProjectionRequestSchema,
} from "../../common/contract/requests";
import type { RequestHandler, RequestSender, Shell } from "../../shell/contract";
import { restoreCachedPackage } from "../show/activation/cached-show";
import { currentSnapshot } from "../show/controller-snapshot";
import { answerCueSearchRequest } from "../show/cue-search/cue-search-request";
import { dispatchOperatorAction } from "../show/dispatcher";
import { cancelQuit, confirmQuit } from "../show/quit";
import type { ShowState } from "../show/show-state";
import type { DodazezevWindowManager } from "../windows/window-manager";
import { closeProjection, openProjection } from "./projection-requests";

interface RequestHandlerOptions {
  readonly shell: Pick<Shell, "channel" | "application">;
  readonly show: ShowState;
  readonly windows: DodazezevWindowManager;
}

/** Answers the controller window's requests about the show, its outputs and the end of the program. */
export function registerIpcHandlers({ shell, show, windows }: RequestHandlerOptions): void {
  const { channel, application } = shell;
  // Asked anew at each request, because the controller window can change after registration.
  const isController = (sender: RequestSender) => windows.isTrustedSender(sender, "controller");
  // Both a foreign sender and a malformed argument end in "invalid_request", so the reply doesn't
  // show which of them it was.
  const handleFromController = (
    name: string,
    answer: (argument: unknown) => DodazezevActionResult | Promise<DodazezevActionResult>,
  ) => {
    const handler: RequestHandler = (sender, argument) =>
      isController(sender) ? answer(argument) : actionResult(false, "invalid_request");
    channel.handle(name, handler);
  };

  handleFromController(DODAZEZEV_IPC.openCachedPackage, (argument) => {
    // A failed parse leaves `data` undefined, so one test covers a missing, incomplete or
    // malformed argument.
    const request = OpenCachedPackageRequestSchema.safeParse(argument).data;
    return request ? restoreCachedPackage(show, request) : actionResult(false, "invalid_request");
  });
  // No request is passed on, so the choice of package is left to the restore function.
  handleFromController(DODAZEZEV_IPC.retryLocalCache, () => restoreCachedPackage(show));

  channel.handle(DODAZEZEV_IPC.getSnapshot, (sender) => {
    // The reply is a snapshot and has no form for a refusal, so an error takes its place.
    if (!isController(sender)) throw new Error("Rejected untrusted snapshot IPC sender.");
    return currentSnapshot(show);
  });
  channel.handle(DODAZEZEV_IPC.searchCues, (sender, request) =>
    answerCueSearchRequest({
      isFromController: isController(sender),
      show: show.activePackage?.verified ?? null,
      request,
    }),
  );

  handleFromController(DODAZEZEV_IPC.openProjection, (argument) => {
    const request = OpenProjectionRequestSchema.safeParse(argument).data;
    // Once the program is on its way to quitting, a new output would only have to be closed again.
    // Closing one stays possible.
    if (show.quitDraining || !request) return actionResult(false, "invalid_request");
    return openProjection(show, windows, request);
  });
  handleFromController(DODAZEZEV_IPC.applyOperatorAction, (action) => dispatchOperatorAction(show, action));
  handleFromController(DODAZEZEV_IPC.closeProjection, (argument) => {
    const request = CloseProjectionRequestSchema.safeParse(argument).data;
    return request ? closeProjection(show, windows, request) : actionResult(false, "invalid_request");
  });

  handleFromController(DODAZEZEV_IPC.confirmQuit, () => confirmQuit(application, show));
  handleFromController(DODAZEZEV_IPC.cancelQuit, () => cancelQuit(show));
}
