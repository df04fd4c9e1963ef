import { QLAB_IPC } from "../../common/qlab/qlab-requests";
import type { ShellPlatform } from "../../shell/contract";
import type { Program } from "../show/program";
import { QlabAuthoringService } from "./authoring/authoring-service";
import type { QlabAccess } from "./authoring/reading/qlab-access";
import { readQlabWorkspaceFileIdentity } from "./authoring/reading/workspace-file";
import { type Osascript, osascriptProgram } from "./authoring/scripts/osascript";
import { QlabScriptRunner } from "./authoring/scripts/script-runner";
import { qlabBridgeLaunchTokenFilePath } from "./go-input/launch-token-file";
import { QlabLinkStorage } from "./link-folder/link-storage";
import { canQlabRead } from "./link-folder/read-probe";
import { QlabWorkspaceService } from "./workspace/workspace-service";

/** The computer on which QLab runs. */
export interface QlabComputer {
  readonly platform: ShellPlatform;
  readonly osascript: Osascript;
  /** Where the Script cues post to. */
  readonly bridgePort: number;
}

export function createQlabWorkspace(
  { shell: { facts, application }, show }: Pick<Program, "shell" | "show">,
  computer: Partial<QlabComputer> = {},
): QlabWorkspaceService {
  const { platform = facts.platform, osascript = osascriptProgram(), bridgePort } = computer;
  const platformSupported = platform === "darwin";
  const { runQlabAppleScript } = new QlabScriptRunner(platform, osascript);
  const access: QlabAccess = { platform, folders: facts.folders, runQlabAppleScript, now: Date.now };
  const link = new QlabLinkStorage({
    required: facts.isAppStoreBuild,
    stateDir: application.userDataFolder,
    // The desktop gives no lasting access to a chosen folder, so nothing is asked and none is found.
    selectParent: async () => null,
    startAccess: () => {
      throw new Error("A chosen folder cannot be opened again.");
    },
    verifyQlabReadAccess: (probePath) => canQlabRead(runQlabAppleScript, probePath),
    onFailure: (phase) => console.warn(`[dodazezev-qlab] DODAZEZEV_QLAB_LINK_${phase.toUpperCase()}`),
  });
  /** QLab's Script cues see the same temporary folder as this program, but not that of a sandbox. */
  const tokenDir = () => link.tokenDir ?? facts.folders.temporary;
  const authoring = new QlabAuthoringService({
    access,
    activePackage: () => show.activePackage,
    canAuthor: () => workspace.canPrepare(),
    onChanged: () => workspace.emit(),
    onProgress: (progress) => workspace.reportProgress(progress),
    // Windows has no such file.
    bridgeTokenFilePath: () =>
      platformSupported ? qlabBridgeLaunchTokenFilePath({ tokenDir: tokenDir() }) : undefined,
  });
  const workspace: QlabWorkspaceService = new QlabWorkspaceService({
    show,
    platformSupported,
    authoring,
    link,
    savedWorkspaces: {
      readIdentity: (workspaceUniqueId) => readQlabWorkspaceFileIdentity(access, workspaceUniqueId),
      readStageNames: async () => {
        throw new Error("A saved workspace cannot be read yet.");
      },
    },
    input: {
      tokenDir,
      ...(bridgePort !== undefined && { port: bridgePort }),
      onDiagnostic: (stage) =>
        show.diagnostics.record(
          QLAB_IPC.input.name,
          "changed",
          `DODAZEZEV_QLAB_INPUT_${stage.toUpperCase()}`,
        ),
    },
  });
  return workspace;
}
