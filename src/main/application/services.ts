import { startCloudPackages } from "../cloud/packages/start-cloud-packages";
import { createCloudAuthClient } from "../cloud/runtime-cloud-client";
import { startCloudAccount } from "../cloud/sign-in/start-cloud-account";
import { startControlSession } from "../control/start-control-session";
import type { LocalDiagnostics } from "../diagnostics/local-diagnostics";
import { createQlabWorkspace } from "../qlab/create-qlab-workspace";
import type { Program } from "../show/program";
import { idleDiagnosticsUploader } from "../show/services/diagnostics-uploader";
import { idlePhoneTexts } from "../show/services/phone-texts";
import type { ShowServices } from "../show/services/show-services";
import { idleSubtitleUpdates } from "../show/services/subtitle-updates";
import { createUpdateManager } from "../updates/create-update-manager";

/**
 * Makes every service, each by a function of its own room, which is given the program. What a service wants of
 * another one it asks `show.services` for at the moment when it wants it: there the idle ones stand until all
 * are made. Where a service has no room yet, its idle one stands here by name.
 */
export function startServices(program: Program, _diagnostics: LocalDiagnostics) {
  const client = createCloudAuthClient(program.shell.facts);
  const cloudAuth = startCloudAccount(program, client);
  return {
    cloudAuth,
    cloudPackages: startCloudPackages(program, { client, auth: cloudAuth, phoneTexts: () => idlePhoneTexts }),
    connectedControl: startControlSession(program, cloudAuth),
    subtitleUpdates: idleSubtitleUpdates,
    updates: createUpdateManager(program),
    qlabWorkspace: createQlabWorkspace(program),
    diagnosticsUploader: idleDiagnosticsUploader,
  } satisfies ShowServices;
}

/** The services themselves: the windows ask more of some than the running show does. */
export type Services = ReturnType<typeof startServices>;
