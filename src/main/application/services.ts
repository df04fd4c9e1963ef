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
 * Makes every service, each by a function of its own room, which is given the program. What a service wants of
 * another one it asks `show.services` for at the moment when it wants it: there the idle ones stand until all
 * are made.
 */
export function startServices(program: Program, diagnostics: LocalDiagnostics) {
  const client = createCloudAuthClient(program.shell.facts);
  const cloudAuth = startCloudAccount(program, client);
  const connectedControl = startControlSession(program, {
    auth: cloudAuth,
    // Asked for its shows, the cloud takes a fresh token or none: then the operator is asked to sign in.
    onAccountRefused: () => refreshCloudPackagesInBackground(cloudPackages),
    onContentUpdate: async (update) => {
      // What the operator has approved brings its own texts. Others come after it.
      while (subtitleUpdates.busy) await pause(1000, undefined, { ref: false });
      await cloudPackages.stageContentUpdate(update);
      await cloudPackages.followPhones();
    },
  });
  const { texts } = connectedControl;
  const cloudPackages = startCloudPackages(program, { client, auth: cloudAuth, phoneTexts: texts });
  const subtitleUpdates = startSubtitleUpdates(program, { packages: cloudPackages, phoneTexts: texts });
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

/** The services themselves: the windows ask more of some than the running show does. */
export type Services = ReturnType<typeof startServices>;
