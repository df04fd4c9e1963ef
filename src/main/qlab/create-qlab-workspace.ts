/*
 * Builds the QLab part of the program and returns its workspace service. A single script runner
 * serves the authoring service, the file identity reader and the read check of the link folder.
 * The services get functions for whatever can change later, such as the locale, the active package
 * and the token folder, so each call reads the current value. `authoring` and `workspace` use each
 * other: the first reports changes and progress to the second, which in turn receives it as an
 * option.
 */
import { QLAB_IPC } from "../../common/qlab/qlab-requests";
import type { ShellPlatform } from "../../shell/contract";
import { loadNativeModule as loadProgramModule } from "../program/native-module";
import type { Program } from "../show/program";
import { currentUiLocale } from "../show/show-state";
import { QlabAuthoringService } from "./authoring/authoring-service";
import { deferQlabStageRouting } from "./authoring/placement/appearance-match";
import type { QlabAccess } from "./authoring/reading/qlab-access";
import { readQlabWorkspaceFileIdentity } from "./authoring/reading/workspace-file";
import { type Osascript, osascriptProgram } from "./authoring/scripts/osascript";
import { QlabScriptRunner } from "./authoring/scripts/script-runner";
import { ChosenFiles } from "./chosen-files";
import { qlabBridgeLaunchTokenFilePath } from "./go-input/launch-token-file";
import { QlabLinkStorage } from "./link-folder/link-storage";
import { canQlabRead } from "./link-folder/read-probe";
import { compileQlabNativeDragArchive } from "./native-drag/archive/compile-archive";
import { REVIEWED_TEMPLATE, type TemplateReview } from "./native-drag/archive/cue-template";
import { resolveQlabNativeDragStageBindings } from "./native-drag/stages/resolve-stages";
import { QlabWorkspaceService } from "./workspace/workspace-service";

/** The parts of the computer that tests replace. */
export interface QlabComputer {
  readonly platform: ShellPlatform;
  readonly osascript: Osascript;
  /** The port to which Script cues post GOs. */
  readonly bridgePort: number;
  readonly architecture: string;
  readonly loadNativeModule: () => unknown;
  /** The file from which dragged cues are created. */
  readonly cueTemplate: { readonly folder: string; readonly review: TemplateReview };
}

export function createQlabWorkspace(
  { shell: { facts, application, dialogs }, show }: Pick<Program, "shell" | "show">,
  computer: Partial<QlabComputer> = {},
): QlabWorkspaceService {
  // A member that is absent or undefined falls back to the running program. `bridgePort` has no
  // default here, so that it stays undefined and is left out of the input options below.
  const {
    platform = facts.platform,
    architecture = process.arch,
    osascript = osascriptProgram(),
    loadNativeModule = () => loadProgramModule(facts.folders),
    cueTemplate = { folder: facts.folders.mainScript, review: REVIEWED_TEMPLATE },
    bridgePort,
  } = computer;
  // Follows the given platform and not that of the process, so a test can act as macOS on another
  // computer.
  const platformSupported = platform === "darwin";
  // The function is taken off its instance, so it has to work when it is called without one.
  const { runQlabAppleScript } = new QlabScriptRunner(platform, osascript);
  const access: QlabAccess = { platform, folders: facts.folders, runQlabAppleScript, now: Date.now };
  const chosenFiles = new ChosenFiles({
    dialogs,
    homeFolder: facts.folders.home,
    locale: () => currentUiLocale(show),
  });
  const link = new QlabLinkStorage({
    required: facts.isAppStoreBuild,
    stateDir: application.userDataFolder,
    // Wrapped in an arrow function because `chooseLinkParent` reads a private field and would
    // throw without its instance.
    selectParent: () => chosenFiles.chooseLinkParent(),
    startAccess: (bookmark) => dialogs.startAccess(bookmark),
    verifyQlabReadAccess: (probePath) => canQlabRead(runQlabAppleScript, probePath),
    onFailure: (phase) => console.warn(`[dodazezev-qlab] DODAZEZEV_QLAB_LINK_${phase.toUpperCase()}`),
  });
  /** Script cues can read this program's temporary folder, unless the program runs in a sandbox. */
  const tokenDir = () => link.tokenDir ?? facts.folders.temporary;
  // The token file only exists on macOS.
  const tokenFilePath = () =>
    platformSupported ? qlabBridgeLaunchTokenFilePath({ tokenDir: tokenDir() }) : undefined;
  const authoring = new QlabAuthoringService({
    access,
    activePackage: () => show.activePackage,
    // `workspace` is only assigned further down. The callbacks here may name it, but they would
    // throw if the constructor of the authoring service called them at once.
    canAuthor: () => workspace.canPrepare(),
    onChanged: () => workspace.emit(),
    onProgress: (progress) => workspace.reportProgress(progress),
    bridgeTokenFilePath: tokenFilePath,
  });
  const readIdentity = (workspaceUniqueId: string) =>
    readQlabWorkspaceFileIdentity(access, workspaceUniqueId);
  const workspace: QlabWorkspaceService = new QlabWorkspaceService({
    show,
    platformSupported,
    authoring,
    link,
    savedWorkspaces: {
      readIdentity,
      readStageNames: async (workspacePath, workspaceUniqueId) => {
        // The fence is taken before anything is awaited, so it belongs to the state in which the
        // reading began. `openWorkspace` asks `isAllowed` before and after its dialog, and an
        // answer that comes too late gives null instead of access.
        const isCurrent = workspace.fence();
        const isAllowed = () => workspace.canPrepare() && isCurrent();
        const stages = await resolveQlabNativeDragStageBindings({
          workspacePath,
          workspaceUniqueId,
          readWorkspaceIdentity: () => readIdentity(workspaceUniqueId),
          requestReadAccess: facts.isAppStoreBuild
            ? (file) => chosenFiles.openWorkspace(file, isAllowed)
            : undefined,
        });
        return stages.map(({ stageName }) => stageName);
      },
    },
    dragTools: {
      computer: { platform, architecture, loadNativeModule },
      compile: ({ manifest, selectedRows }, transferId) => {
        // A drag can't assign Stages, so the captions get them after the drop.
        const rows = selectedRows.map(deferQlabStageRouting);
        // The path of the token is worked out anew for each drag, so it follows the link folder in
        // use at that moment. It is undefined on platforms other than macOS.
        const selection = { manifest, rows, transferId, tokenFilePath: tokenFilePath() };
        return compileQlabNativeDragArchive(selection, cueTemplate);
      },
    },
    input: {
      tokenDir,
      ...(bridgePort !== undefined && { port: bridgePort }),
      // Only the name of the stage is recorded, as a code in upper case.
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
