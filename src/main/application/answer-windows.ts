/*
 * Connects the requests of the windows to the show and to the services. The groups of handlers
 * share answer functions that are built on one wrapped channel. The wrapper registers a handler at
 * once but holds its requests back until `isReady` resolves, so a page can ask before the last
 * show is restored.
 */
import type { Channel } from "../../shell/contract";
import { resolveDodazezevRuntimeCloudOrigins } from "../cloud/runtime-cloud-origins";
import { createWindowAnswers } from "../requests/answer";
import { registerCloudOperatorIpc } from "../requests/cloud-requests";
import { registerLocaleIpc } from "../requests/locale-request";
import { registerPhoneDeliveryIpc } from "../requests/phone-requests";
import { registerQlabIpc } from "../requests/qlab-requests";
import { registerProjectionRenderIpc } from "../requests/render-acknowledgement";
import { registerProjectionSettingsIpc } from "../requests/settings-requests";
import { registerIpcHandlers } from "../requests/show-requests";
import { registerUpdateIpc } from "../requests/update-requests";
import type { Program } from "../show/program";
import type { Services } from "./services";

/**
 * Registers the handlers for all requests of the windows. Call this before the first window opens, so that every
 * request finds its handler. The answers wait for `isReady`.
 */
export function answerWindows(
  program: Program,
  services: Services,
  updateMenu: () => void,
  isReady: Promise<unknown>,
): void {
  const { shell, show } = program;
  const { windows } = show;
  const { application, channel } = shell;
  const answers = createWindowAnswers(answeringOnce(isReady, channel), windows);
  const { answer, answerProjection } = answers;
  registerIpcHandlers({ answer, application, show });
  registerProjectionRenderIpc({ answerProjection, manager: windows, readiness: show.readinessTracker });
  registerPhoneDeliveryIpc({
    answer,
    show,
    control: services.connectedControl,
    packages: services.cloudPackages,
    desktop: shell.desktop,
  });
  registerCloudOperatorIpc({
    answer,
    show,
    auth: services.cloudAuth,
    packages: services.cloudPackages,
    subtitles: services.subtitleUpdates,
    webBaseUrl: resolveDodazezevRuntimeCloudOrigins(shell.facts.isPackaged).webBaseUrl,
    openExternal: (url) => shell.desktop.openUrl(url),
  });
  registerLocaleIpc({
    answer,
    preference: show.localePreference,
    // The menu's labels are built for one language, so the menu has to be rebuilt. The windows get
    // a new snapshot for the same reason.
    onChanged: () => {
      updateMenu();
      windows.broadcastSnapshot();
    },
  });
  registerQlabIpc({ answer, show, workspace: services.qlabWorkspace });
  registerProjectionSettingsIpc({ ...answers, shell, show });
  registerUpdateIpc(answer, services.updates);
}

/** A page may have loaded earlier. Its requests wait. */
function answeringOnce(isReady: Promise<unknown>, { handle }: Channel): Pick<Channel, "handle"> {
  // If `isReady` rejects, this stays true, and a request then fails with the same error instead of
  // reaching its handler.
  let hasToWait = true;
  void isReady.then(() => {
    hasToWait = false;
  });
  return {
    // Waiting requests run in the order in which they arrived, because callbacks of one promise
    // run in the order of their registration. Later requests call their handler directly.
    handle: (name, handler) =>
      handle(name, (...request) =>
        hasToWait ? isReady.then(() => handler(...request)) : handler(...request),
      ),
  };
}
