/*
 * Bundles the show's outside services into one object, so that a complete idle set can take the
 * place of real ones.
 */
import { type CloudAccount, idleCloudAccount } from "./cloud-account";
import { type CloudPackageLibrary, idleCloudPackageLibrary } from "./cloud-package-library";
import { type ControlSession, idleControlSession } from "./control-session";
import { type DiagnosticsUploader, idleDiagnosticsUploader } from "./diagnostics-uploader";
import { idleQlabWorkspace, type QlabWorkspace } from "./qlab-workspace";
import { idleSoftwareUpdates, type SoftwareUpdates } from "./software-updates";
import { idleSubtitleUpdates, type SubtitleUpdates } from "./subtitle-updates";

/**
 * The services that connect the show with other computers and programs. Each has an idle version, with which the show
 * runs as well.
 */
export interface ShowServices {
  readonly cloudAuth: CloudAccount;
  readonly cloudPackages: CloudPackageLibrary;
  /**
   * The idle session refuses connect() with "cloud_not_connected" but sets
   * offlineAdmissionAllowed, so a password may still be checked on this computer. Its endShow()
   * resolves to true, because there are no phones to wait for.
   */
  readonly connectedControl: ControlSession;
  readonly subtitleUpdates: SubtitleUpdates;
  readonly updates: SoftwareUpdates;
  readonly qlabWorkspace: QlabWorkspace;
  readonly diagnosticsUploader: DiagnosticsUploader;
}

/**
 * The idle objects are shared constants without changing state, so one set can serve several
 * shows.
 */
export const idleServices: ShowServices = {
  cloudAuth: idleCloudAccount,
  cloudPackages: idleCloudPackageLibrary,
  connectedControl: idleControlSession,
  subtitleUpdates: idleSubtitleUpdates,
  updates: idleSoftwareUpdates,
  qlabWorkspace: idleQlabWorkspace,
  diagnosticsUploader: idleDiagnosticsUploader,
};
