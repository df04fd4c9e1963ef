import { type CloudAccount, idleCloudAccount } from "./cloud-account";
import { type CloudPackageLibrary, idleCloudPackageLibrary } from "./cloud-package-library";
import { type ControlSession, idleControlSession } from "./control-session";
import { type DiagnosticsUploader, idleDiagnosticsUploader } from "./diagnostics-uploader";
import { idleQlabWorkspace, type QlabWorkspace } from "./qlab-workspace";
import { idleSoftwareUpdates, type SoftwareUpdates } from "./software-updates";
import { idleSubtitleUpdates, type SubtitleUpdates } from "./subtitle-updates";

/**
 * What connects the show with the world outside this computer. The show asks no more of each than its file
 * here says, and runs as well on the idle one, which stands beside it.
 */
export interface ShowServices {
  readonly cloudAuth: CloudAccount;
  readonly cloudPackages: CloudPackageLibrary;
  readonly connectedControl: ControlSession;
  readonly subtitleUpdates: SubtitleUpdates;
  readonly updates: SoftwareUpdates;
  readonly qlabWorkspace: QlabWorkspace;
  readonly diagnosticsUploader: DiagnosticsUploader;
}

export const idleServices: ShowServices = {
  cloudAuth: idleCloudAccount,
  cloudPackages: idleCloudPackageLibrary,
  connectedControl: idleControlSession,
  subtitleUpdates: idleSubtitleUpdates,
  updates: idleSoftwareUpdates,
  qlabWorkspace: idleQlabWorkspace,
  diagnosticsUploader: idleDiagnosticsUploader,
};
