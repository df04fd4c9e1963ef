import {
  MAX_COPIED_CUES,
  type QlabInputAction,
  type QlabInputResult,
  type QlabWorkspaceSnapshot,
} from "../../../common/qlab/window-contract";
import { Runs } from "../../../common/runs";
import type { QlabWorkspace } from "../../show/services/qlab-workspace";
import type { ShowState } from "../../show/show-state";
import type { QlabWorkspaceFileIdentity } from "../authoring/reading/workspace-file";
import type { AuthoringProgress } from "../authoring/service/authoring-context";
import { QlabInputSession, type QlabInputSessionOptions } from "../go-input/input-session";
import type { QlabLinkStorage } from "../link-folder/link-storage";
import type { QlabAuthoring } from "./authoring";
import { AutoFollow } from "./auto-follow";
import { CueSetConfirmation } from "./cue-set-confirmation";
import { type DragSurroundings, NativeDrag, type NativeDragTools } from "./native-drag";
import {
  mayPrepareQlab,
  prepareTimeline,
  qlabInputContext,
  showIdentity,
  stepShow,
} from "./show-led-by-qlab";

/** Information from a workspace's file. */
export interface SavedWorkspaces {
  readIdentity(workspaceUniqueId: string): Promise<QlabWorkspaceFileIdentity>;
  readStageNames(workspacePath: string, workspaceUniqueId: string): Promise<readonly string[]>;
}

export interface QlabWorkspaceOptions {
  readonly show: ShowState;
  /** False except on macOS. Requests are then answered without doing anything. */
  readonly platformSupported: boolean;
  readonly authoring: QlabAuthoring;
  readonly link: QlabLinkStorage;
  readonly savedWorkspaces: SavedWorkspaces;
  readonly dragTools: NativeDragTools;
  readonly input?: Pick<QlabInputSessionOptions, "port" | "onDiagnostic" | "tokenDir">;
}

/** The program's entire work with QLab: it follows QLab's GOs and writes the captions into its workspaces. */
export class QlabWorkspaceService implements QlabWorkspace, DragSurroundings {
  readonly authoring: QlabAuthoring;
  readonly link: QlabLinkStorage;
  readonly savedWorkspaces: SavedWorkspaces;
  readonly input: QlabInputSession;
  readonly cueSet: CueSetConfirmation;
  readonly nativeDrag: NativeDrag;
  readonly platformSupported: boolean;
  readonly #show: ShowState;
  readonly #follow: AutoFollow;
  /** Operations on QLab's cues. They check through `fence` whether they may continue. */
  readonly #runs = new Runs();
  #progress: AuthoringProgress | null = null;
  #isAuthoring = false;
  #isDisposed = false;
  /** Number of reconciliations in progress. Each starts following at its end, if possible. */
  #reconciliations = 0;
  /** The job that QLab may lead, according to the cloud's last answer. A lost connection doesn't change it. */
  #allowedJobId: string | null = null;
  #listener: (snapshot: QlabWorkspaceSnapshot) => void = () => undefined;
  #wasAuthoringBusy = false;

  constructor({ show, input, dragTools, ...options }: QlabWorkspaceOptions) {
    const { authoring, link } = options;
    this.#show = show;
    this.platformSupported = options.platformSupported;
    this.authoring = authoring;
    this.link = link;
    this.savedWorkspaces = options.savedWorkspaces;
    this.nativeDrag = new NativeDrag(this, dragTools);
    this.cueSet = new CueSetConfirmation({
      authoring,
      identity: () => showIdentity(show),
      fence: () => this.fence(),
    });
    this.input = new QlabInputSession({
      storageReady: () => link.ready,
      tokenDir: () => link.tokenDir,
      ...input,
      getContext: () =>
        qlabInputContext(show, authoring.getVerifiedSourceIdentity(), {
          qlabEnabled: this.#isConfigured(),
          confirmedCueSet: this.#isCueSetConfirmed(),
        }),
      dispatchCue: async (dispatch) => {
        const sourceIdentity = authoring.getVerifiedSourceIdentity();
        if (sourceIdentity?.sourcePayloadChecksum !== dispatch.sourcePayloadChecksum) return false;
        return stepShow(show, dispatch, (current) => this.input.isCurrentDispatch(current));
      },
      onChanged: () => {
        this.emit();
        if (this.#reconciliations === 0) this.#follow.watch();
      },
    });
    this.#follow = new AutoFollow({
      input: this.input,
      mayRun: () => this.#mayWork() && !this.#isAuthoring,
      showToFollow: () =>
        this.#mayWork() && show.showLive && this.#isConfigured() ? showIdentity(show) : null,
      prepareShow: async (isStillFollowing) => {
        if (!authoring.getVerifiedSourceIdentity()) await authoring.refreshVerifiedSourceIdentity();
        if (isStillFollowing() && !this.cueSet.isConfirmed) await this.cueSet.scan();
      },
      prepareTimeline: () => prepareTimeline(show),
      reconcile: () => this.reconcileInput(),
      onChanged: () => this.emit(),
    });
  }

  get isDisposed(): boolean {
    return this.#isDisposed;
  }

  get isAuthoring(): boolean {
    return this.#isAuthoring;
  }

  snapshot(): QlabWorkspaceSnapshot {
    const permission = this.#show.services.connectedControl.qlabPermission();
    return {
      platformSupported: this.platformSupported,
      preparationAllowed: this.canPrepare() && !this.#isAuthoring,
      confirmedCueSet: this.#isCueSetConfirmed(),
      copiedCues: this.authoring.copiedCues.slice(0, MAX_COPIED_CUES),
      qlabEnabled: permission === "allowed",
      qlabEnabledKnown: permission !== "unknown",
      qlabConfigured: this.#isConfigured(),
      drag: this.nativeDrag.state,
      authoringProgress: this.#progress,
      input: this.input.snapshot(),
    };
  }

  /** Sets the only listener, the controller window. It is called after every change. */
  onChanged(listener: (snapshot: QlabWorkspaceSnapshot) => void): void {
    this.#listener = listener;
  }

  emit(): void {
    this.#listener(this.snapshot());
    const isBusy = this.isAuthoringBusy();
    if (isBusy === this.#wasAuthoringBusy) return;
    this.#wasAuthoringBusy = isBusy;
    // This work disables Go Live and "Apply update", which the console only learns from its own snapshot.
    this.#show.windows.broadcastControllerSnapshot();
  }

  reportProgress(progress: AuthoringProgress): void {
    this.#progress = progress;
    this.emit();
  }

  canPrepare(): boolean {
    return this.#mayWork() && mayPrepareQlab(this.#show) && !this.input.armed;
  }

  /** Whether the launch token's folder may be changed, because nothing is using it. */
  canChooseLink(): boolean {
    const isIdle = !this.#isAuthoring && this.nativeDrag.state.status !== "verifying" && !this.input.armed;
    return this.platformSupported && !this.#isDisposed && isIdle && mayPrepareQlab(this.#show);
  }

  isAuthoringBusy(): boolean {
    return this.#isAuthoring || this.nativeDrag.isBusy;
  }

  /** Returns a function that reports whether the show is still the same and no newer work has begun. */
  fence(): () => boolean {
    const identity = showIdentity(this.#show);
    const isLatest = this.#runs.watch();
    return () => !this.#isDisposed && identity === showIdentity(this.#show) && isLatest();
  }

  /** Only one long operation may run at a time, because two would write to the same cues. */
  async exclusive<Result>(work: () => Promise<Result>): Promise<Result> {
    if (this.#isAuthoring) throw new Error("An authoring operation is already running.");
    this.#isAuthoring = true;
    this.#progress = null;
    this.emit();
    try {
      return await work();
    } finally {
      this.#isAuthoring = false;
      // After a drop, the progress stays visible until the result is known.
      if (this.nativeDrag.state.status !== "verifying") this.#progress = null;
      this.emit();
    }
  }

  /** Cancels earlier operations on QLab's cues. */
  supersede(): void {
    this.#runs.end();
  }

  clearDrag(): void {
    this.supersede();
    this.nativeDrag.discard();
  }

  reconcile(): void {
    this.nativeDrag.reconcile();
    this.reconcileInput();
    this.emit();
  }

  reconcileInput(): void {
    if (!this.#isDisposed) void this.#reconcileInput();
  }

  async #reconcileInput(): Promise<void> {
    this.#reconciliations += 1;
    try {
      await this.input.reconcile();
    } catch {
      // The state of the input is unknown now, so no GO may move the show.
      this.input.disarm("control_disconnected");
    } finally {
      this.#reconciliations -= 1;
    }
    // QLab is read again for the next performance.
    if (!this.#show.showLive) this.cueSet.allowScan();
    await this.#follow.run();
  }

  invalidate(reason: string): void {
    this.#follow.interrupt();
    this.clearDrag();
    this.cueSet.clear();
    this.cueSet.allowScan();
    this.authoring.invalidate(reason);
    this.authoring.clearVerifiedSourceIdentity();
    this.input.disarm("source_changed");
    this.#follow.endWait();
    this.reconcile();
  }

  async act(action: QlabInputAction): Promise<QlabInputResult> {
    if (!this.platformSupported) return { ok: false, code: "receiver_unsupported" };
    switch (action) {
      case "manual":
        this.#follow.interrupt();
        this.input.setFollow(false);
        return { ok: true };
      case "follow":
        this.input.setFollow(true);
        this.#follow.endWait();
        this.cueSet.allowScan();
        this.reconcile();
        return { ok: true };
      case "disconnect":
        await this.input.disconnect();
        return { ok: true };
      default: {
        const result = await this.#prove(action);
        this.reconcile();
        return result;
      }
    }
  }

  /** The operator's manual steps to let QLab lead. */
  async #prove(action: "connect" | "test" | "arm"): Promise<QlabInputResult> {
    if (action === "test") return this.input.testInput();
    if (action === "connect") {
      if (!this.authoring.getVerifiedSourceIdentity()) await this.authoring.refreshVerifiedSourceIdentity();
      return this.input.connect();
    }
    if (this.#isAuthoring) return { ok: false, code: "action_pending" };
    const allowed = this.input.canArm();
    if (!allowed.ok) return allowed;
    return (await prepareTimeline(this.#show)) ? this.input.arm() : { ok: false, code: "not_ready" };
  }

  async dispose(): Promise<void> {
    if (this.#isDisposed) return;
    this.#isDisposed = true;
    this.#follow.endWait();
    this.clearDrag();
    this.nativeDrag.dispose();
    this.authoring.invalidate("shutdown");
    await this.input.dispose();
    // The folder still contains the files of a bridge that could not be stopped.
    if (this.input.snapshot().receiver !== "busy") this.link.dispose();
  }

  #mayWork(): boolean {
    return this.platformSupported && !this.#isDisposed && this.link.ready;
  }

  #isCueSetConfirmed(): boolean {
    return !this.#isAuthoring && this.cueSet.isConfirmed;
  }

  #isConfigured(): boolean {
    const jobId = this.#show.activePackage?.verified.manifest.source.jobId ?? null;
    const permission = this.#show.services.connectedControl.qlabPermission();
    if (jobId !== null && permission === "allowed") this.#allowedJobId = jobId;
    if (permission === "refused" && this.#allowedJobId === jobId) this.#allowedJobId = null;
    return jobId !== null && this.#allowedJobId === jobId;
  }
}
