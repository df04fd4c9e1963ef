/*
 * Assembles the account manager from its client, credential store, loopback listener and page
 * presenter, and connects it to the running show. Changes of the account flow back through
 * `onChanged`, and a timer asks for a reconnection while the program runs.
 */
import path from "node:path";
import { BUILT_IN_DODAZEZEV_BUILD_PROFILE } from "../../program/build-profile";
import { createSecretStorage } from "../../secrets/application-secrets";
import type { Program } from "../../show/program";
import { currentUiLocale } from "../../show/show-state";
import type { CloudAuthClient } from "../client/cloud-auth-client";
import { resolveDodazezevRuntimeCloudOrigins } from "../runtime-cloud-origins";
import { CloudAuthManager } from "./cloud-auth-manager";
import { CloudCredentialStore } from "./cloud-credential-store";
import { startLoopbackAuthAttempt } from "./loopback-auth-listener";
import { createDodazezevAuthenticationPresenter } from "./native-web-authentication";

const OFFLINE_RETRY_MS = 5000;

/** Creates the account service. The account is signed out until `restore` is called. */
export function startCloudAccount({ shell, show }: Program, client: CloudAuthClient): CloudAuthManager {
  const { facts, application, desktop } = shell;
  const secrets = createSecretStorage(BUILT_IN_DODAZEZEV_BUILD_PROFILE.keychainNamespace, shell);
  const account = new CloudAuthManager({
    client,
    store: new CloudCredentialStore(path.join(application.userDataFolder, "cloud-auth-v1"), secrets),
    // Reads the locale for each attempt, so a changed language applies to the next sign-in without
    // a restart.
    startAttempt: () => startLoopbackAuthAttempt({ locale: currentUiLocale(show) }),
    openExternal: createDodazezevAuthenticationPresenter({
      facts,
      allowedOrigin: resolveDodazezevRuntimeCloudOrigins(facts.isPackaged).webBaseUrl,
      allowLocalhost: !facts.isPackaged,
      // Reached only on systems other than macOS, after the presenter has accepted the address.
      openExternal: (url) => desktop.openUrl(url),
      // Runs only on macOS. The sheet is attached to the window that this returns.
      getWindow: () => show.windows.focusController(),
    }),
    // The snapshot goes out last, after both reconciliations have been called.
    onChanged: () => {
      show.dozAccess.reconcileCloudRecovery();
      show.services.qlabWorkspace.reconcile();
      show.windows.broadcastControllerSnapshot();
    },
  });
  // `unref` lets the process end although this timer is never cleared.
  setInterval(() => {
    // A credential that can't be saved is only worth another attempt if the phones wait for it.
    const isWorthIt = account.snapshot().restoreFailure === null || show.dozAccess.waitsForCloud();
    if (isWorthIt) void account.reconnect();
  }, OFFLINE_RETRY_MS).unref();
  return account;
}
