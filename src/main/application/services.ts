import { setTimeout as pause } from "node:timers/promises";
import { startCloudPackages } from "../cloud/packages/start-cloud-packages";
import { createCloudAuthClient } from "../cloud/runtime-cloud-client";
import { startCloudAccount } from "../cloud/sign-in/start-cloud-account";
import { startControlSession } from "../control/start-control-session";
import { startSubtitleUpdates } from "../control/subtitle-updates/start-subtitle-updates";
import type { LocalDiagnostics } from "../diagnostics/local-diagnostics";
import { startDiagnosticsUploader } from "../diagnostics/upload/start-diagnostics-uploader";
import { createQlabWorkspace } from "../qlab/create-qlab-workspace";
import { refreshCloudPackagesInBackground } from "../requests/cloud-requests";
import type { Program } from "../show/program";
import type { ShowServices } from "../show/services/show-services";
import { createUpdateManager } from "../updates/create-update-manager";

/**
 * Creates all services. A service reaches another one through `show.services`, and only at the moment when it needs
 * it, because that contains idle placeholders until all services exist.
 */
export function startServices(program: Program, diagnostics: LocalDiagnostics) {
  const client = createCloudAuthClient(program.shell.facts);
  const cloudAuth = startCloudAccount(program, client);
  const connectedControl = startControlSession(program, {
    auth: cloudAuth,
    // Requesting the list of shows also renews the sign-in. If that fails, the operator is asked to sign in again.
    onAccountRefused: () => void refreshCloudPackagesInBackground(cloudPackages),
    onContentUpdate: async (update) => {
      // An approved correction that is being applied includes this script already, so wait for it first.
      while (subtitleUpdates.busy) await pause(1000, undefined, { ref: false });
      await cloudPackages.stageContentUpdate(update);
      await cloudPackages.followPhones();
    },
    // Another computer may have left a correction unfinished, and the phones are dark until this one finishes it.
    onScriptRefused: () => subtitleUpdates.checkNow(),
  });
  const { script } = connectedControl;
  const cloudPackages = startCloudPackages(program, { client, auth: cloudAuth, phoneScript: script });
  const subtitleUpdates = startSubtitleUpdates(program, { packages: cloudPackages, phoneScript: script });
  return {
    cloudAuth,
    cloudPackages,
    connectedControl,
    subtitleUpdates,
    updates: createUpdateManager(program),
    qlabWorkspace: createQlabWorkspace(program),
    diagnosticsUploader: startDiagnosticsUploader(program, diagnostics),
  } satisfies ShowServices;
}

/** The complete services. The windows use more of their functions than the running show does. */
export type Services = ReturnType<typeof startServices>;
