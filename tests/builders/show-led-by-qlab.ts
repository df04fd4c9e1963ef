/*
 * Builds a show that a real workspace service leads, while a hand-written authoring double decides
 * which captions count as being in QLab. Tests send requests through the channel of the controller
 * window and read the result from its pushes or from the show's projection state. A GO takes
 * another way: its message becomes a script, which runs against the port noted in the owner
 * receipt in the token folder. That receipt must therefore exist before a GO is sent.
 */
import { readFileSync } from "node:fs";
import { renderQlabDozLocalBridgeMessage } from "@lanternquill/runtime-client/qlab/bridge-event";
import type { QlabAuthoringTargetSummary } from "../../src/common/qlab/authoring-records";
import { QLAB_CHANGED_PUSH, QLAB_IPC } from "../../src/common/qlab/qlab-requests";
import type { QlabWorkspaceSnapshot } from "../../src/common/qlab/window-contract";
import type { ImportedPackage } from "../../src/main/packages/imported-package";
import { bridgeScriptSource } from "../../src/main/qlab/go-input/bridge-script";
import { qlabBridgeLaunchTokenFilePath } from "../../src/main/qlab/go-input/launch-token-file";
import { ownerReceiptPath } from "../../src/main/qlab/go-input/owner-receipt";
import { QlabLinkStorage } from "../../src/main/qlab/link-folder/link-storage";
import type { QlabAuthoring } from "../../src/main/qlab/workspace/authoring";
import { QlabWorkspaceService } from "../../src/main/qlab/workspace/workspace-service";
import { createWindowAnswers } from "../../src/main/requests/answer";
import { registerQlabIpc } from "../../src/main/requests/qlab-requests";
import { fireBridgeScript } from "./fire-bridge-script";
import { importedShow, openShow, type RunningShow, runningShow } from "./running-show";
import { temporaryFolder } from "./temporary-folder";

interface ShowLedByQlabOptions {
  readonly platformSupported?: boolean;
  /**
   * The default is 0, so `go` takes the port from the owner receipt and not from this option.
   */
  readonly port?: number;
  /**
   * If the link has a token folder of its own, the service gets that one, while `go` keeps reading
   * in `tokenDir`. A test that uses both has to make them match.
   */
  readonly link?: QlabLinkStorage;
  readonly tokenDir?: string;
}

/** A show that QLab can control, with its captions in QLab. It isn't live yet. */
export class ShowLedByQlab {
  /**
   * Field initializers run before the constructor body, which already needs this show and the
   * authoring double.
   */
  readonly running: RunningShow = runningShow();
  readonly authoring = new QlabAuthoringDouble();
  /** Folder in which QLab finds the launch token. */
  readonly tokenDir: string;
  readonly workspace: QlabWorkspaceService;

  constructor({
    platformSupported = true,
    port = 0,
    link = unneededLink(),
    tokenDir = temporaryFolder(),
  }: ShowLedByQlabOptions = {}) {
    this.tokenDir = tokenDir;
    const { show, shell, control } = this.running;
    openShow(show, shownInQlab());
    control.qlabPermission = () => "allowed";
    this.workspace = new QlabWorkspaceService({
      show,
      platformSupported,
      authoring: this.authoring,
      link,
      savedWorkspaces: {
        // Echoes the id it is asked for, so an id that is missing from `authoring.workspaces` gets
        // an identity too. `onWork` is looked up at each call, so a test can replace it after
        // construction.
        readIdentity: async (workspaceUniqueId) => {
          await this.authoring.onWork();
          return { workspaceUniqueId, workspacePath: "/show.qlab5", documentModified: false };
        },
        readStageNames: async () => {
          await this.authoring.onWork();
          // One name occurs twice, so a reader that needs distinct names has to remove the
          // duplicate itself.
          return ["Wall", "Balcony", "Wall"];
        },
      },
      dragTools: {
        computer: { platform: "linux", architecture: "x64", loadNativeModule: () => ({}) },
        // Rejects at once, so no test starts a compiler.
        compile: () => Promise.reject(new Error("Nothing can be dragged.")),
      },
      input: { port, tokenDir: () => link.tokenDir ?? this.tokenDir },
    });
    // The copy keeps the show's other services. This can only follow the construction, because the
    // service itself needs the show.
    show.services = { ...show.services, qlabWorkspace: this.workspace };
    const { answer } = createWindowAnswers(shell.channel, show.windows);
    registerQlabIpc({ answer, show, workspace: this.workspace });
  }

  /** Sends a request of the controller window. */
  ask(name: keyof typeof QLAB_IPC, argument?: unknown): Promise<unknown> {
    // Tests give the key in `QLAB_IPC`. The name used on the channel is looked up here.
    return this.#controller.invoke(QLAB_IPC[name].name, argument);
  }

  /** Latest QLab state that was sent to the controller window. */
  get told(): QlabWorkspaceSnapshot | undefined {
    // Pushes with other names are skipped. Before the first push of this kind the result is
    // undefined.
    const push = this.#controller.pushes.findLast(({ name }) => name === QLAB_CHANGED_PUSH.name);
    return push?.payload as QlabWorkspaceSnapshot | undefined;
  }

  /**
   * Reads the show itself and not a push, so a test sees what a GO did even if the window was told
   * nothing.
   */
  get shownCue(): number | null {
    return this.running.show.projectionState.localProjectionIndex;
  }

  /** Sends the message of a caption's Script cue, as QLab does at a GO. */
  async go(lineIndex: number): Promise<void> {
    // Built anew and not read from the open show. The ids agree because the constructor opens the
    // same default package.
    const { source } = shownInQlab().verified.manifest;
    const message = renderQlabDozLocalBridgeMessage({
      ...QlabAuthoringDouble.identity,
      sourceIdentityKey: QlabAuthoringDouble.identity.sourceIdentityKeyV2,
      showId: source.showId,
      jobId: source.jobId,
      sourceRevisionId: source.revisionId,
      targetIndex: lineIndex,
      lineId: `line-${lineIndex}`,
      stableCueKey: `line:line-${lineIndex}`,
    });
    const receipt = ownerReceiptPath(qlabBridgeLaunchTokenFilePath({ tokenDir: this.tokenDir }));
    // The port is read again at each GO. If there is no receipt, the read throws and the GO
    // rejects.
    const { port } = JSON.parse(readFileSync(receipt, "utf8"));
    await fireBridgeScript(bridgeScriptSource(message), { temporaryFolder: `${this.tokenDir}/`, port });
  }

  end(): Promise<void> {
    return this.workspace.dispose();
  }

  /**
   * Looked up at each use, so a missing window fails with a clear message. The first window opened
   * counts as the controller.
   */
  get #controller() {
    const [controller] = this.running.shell.windows.opened;
    if (!controller) throw new Error("There is no controller window.");
    return controller.page;
  }
}

/** A show whose revision id has the format that QLab's cues use. */
export function shownInQlab(packageId?: string): ImportedPackage {
  const imported = importedShow(packageId);
  const { manifest } = imported.verified;
  // Each level down to `revisionId` is copied, so the imported package keeps its own revision id.
  const source = { ...manifest.source, revisionId: "a".repeat(64) };
  return { ...imported, verified: { ...imported.verified, manifest: { ...manifest, source } } };
}

/**
 * A link for tests that don't deal with the link folder: it isn't required, and its callbacks
 * choose no parent folder and confirm no read access.
 */
function unneededLink(): QlabLinkStorage {
  return new QlabLinkStorage({
    required: false,
    stateDir: "",
    startAccess: () => () => undefined,
    selectParent: async () => null,
    verifyQlabReadAccess: async () => false,
  });
}

/**
 * Only the id differs between targets. Two open workspaces have the same name, so they must be
 * told apart by id.
 */
function targetIn(workspaceUniqueId: string): QlabAuthoringTargetSummary {
  return {
    workspaceUniqueId,
    workspaceName: "Hamlet",
    cueListUniqueId: "list",
    cueListName: "Main Cue List",
    parentCueUniqueId: null,
    parentCueName: null,
    selectedAnchorUniqueId: null,
    selectedAnchorName: null,
    cueCount: 0,
    workspaceRunning: false,
    isEditMode: true,
    isShowMode: false,
    isDemoMode: null,
  };
}

/** Reports which captions are in QLab without a simulated QLab. */
export class QlabAuthoringDouble implements QlabAuthoring {
  /**
   * The refresh reports this identity and `go` puts the same one into its message, so both sides
   * agree.
   */
  static readonly identity = {
    sourcePayloadChecksum: "b".repeat(64),
    sourceIdentityKeyV2: "lnq2_key",
    revisionLabel: "Revision 7",
  };
  /** Open workspaces in QLab. True if they contain the captions of the open show. */
  workspaces: Record<string, boolean> = { "workspace-1": true };
  /**
   * Counts the calls of `confirmPlacedRevision` only, and before the wait, so a scan that hangs or
   * fails is counted too.
   */
  scans = 0;
  readonly copiedCues = [];
  /** Called by each read or write. A test can make it wait or fail. */
  onWork: () => Promise<void> = async () => undefined;
  #identity: typeof QlabAuthoringDouble.identity | null = null;

  getVerifiedSourceIdentity = () => this.#identity;
  refreshVerifiedSourceIdentity = async () => {
    this.#identity = QlabAuthoringDouble.identity;
    return this.#identity;
  };
  clearVerifiedSourceIdentity = () => {
    this.#identity = null;
  };
  /**
   * Lists the keys at each call, including workspaces whose value is false.
   */
  discoverTargets = async () => ({
    checkedAt: new Date().toISOString(),
    status: "available" as const,
    targets: Object.keys(this.workspaces).map(targetIn),
    message: null,
  });
  confirmPlacedRevision = async (workspaceId: string) => {
    this.scans += 1;
    await this.onWork();
    // Looked up after the wait, so a test can change `workspaces` while it holds the scan. An
    // unknown id counts as a workspace without the captions.
    return this.workspaces[workspaceId] ?? false;
  };
  /**
   * Only `revisionConfirmed` follows `workspaces`. The single row is `current` either way.
   */
  inspectPlacement = async (workspaceUniqueId: string) => {
    await this.onWork();
    return {
      workspaceUniqueId,
      checkedAt: new Date().toISOString(),
      editable: true,
      removedCount: 0,
      rows: [{ stableCueKey: "line:line-0", state: "current" as const }],
      revisionConfirmed: this.workspaces[workspaceUniqueId] ?? false,
    };
  };
  prepare = async () => this.#work();
  execute = async () => this.#work();
  updatePlaced = async () => ({ ...(await this.#work()), updated: 1, message: null });
  prepareExportSelection = () => Promise.reject(new Error("Nothing can be dragged."));
  readbackNativeTransfer = async () => false;
  cancel = () => ({ ok: true, code: "cancelled" as const });
  invalidate = () => undefined;
  failureResult = () => ({ ok: false, code: "failed" as const });

  /**
   * If `onWork` rejects, the caller gets that rejection and not a result with `ok: false`.
   */
  async #work() {
    await this.onWork();
    return { ok: true, code: "ok" as const };
  }
}
