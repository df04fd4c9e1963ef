/*
 * Assembles a show state that runs without real storage, phones or QLab. The usual entry point
 * creates an empty show, replaces its access, recovery writer, admission and services with
 * doubles, opens the sample show and then creates the controller window. Tests steer the doubles
 * through their public fields and send requests through the window's page, so a request takes the
 * same way as one from the controller. The smaller functions can also be used alone, for example
 * to open another show in an existing state or to make it live directly.
 */
import { actionResult } from "../../src/common/contract/action-result";
import { DODAZEZEV_IPC } from "../../src/common/contract/requests/controller-requests";
import type { WindowRequest } from "../../src/common/contract/requests/window-request";
import type { ImportedPackage } from "../../src/main/packages/imported-package";
import { buildProjectionPayload } from "../../src/main/packages/verification/package-payload";
import { LocalePreference } from "../../src/main/preferences/locale-preference";
import { OperatorPreferences } from "../../src/main/preferences/operator-preferences";
import { resolveLocalProjectionProfiles } from "../../src/main/projection/local-profiles";
import { createWindowAnswers, type WindowAnswers } from "../../src/main/requests/answer";
import { applyProjection } from "../../src/main/show/actions/show-change";
import { createRecoveredLocalCueState } from "../../src/main/show/activation/start-state";
import { createShowState } from "../../src/main/show/create-show-state";
import type { ControlSession } from "../../src/main/show/services/control-session";
import type { QlabWorkspace } from "../../src/main/show/services/qlab-workspace";
import { idleServices } from "../../src/main/show/services/show-services";
import type { DiagnosticsLog, PackageRecoveryStateUpdate, ShowAccess } from "../../src/main/show/show-parts";
import type { ShowState } from "../../src/main/show/show-state";
import type { ShowStores } from "../../src/main/show/stores";
import type { DodazezevWindowManager } from "../../src/main/windows/window-manager";
import { ShellDouble } from "../shell-double/shell-double";
import { showPackageDocuments } from "./show-package-documents";

/** A show with cues 0 to 4. */
export function importedShow(
  packageId = showPackageDocuments().manifest.packageId,
  stageDirections: readonly number[] = [2],
): ImportedPackage {
  const { manifest, cues, profiles } = showPackageDocuments();
  const [cue] = cues.cues;
  // The five cues are copies of the first sample cue and differ only in line id, sequence and
  // kind. By default cue 2 is the stage direction and the others are dialogue.
  const fiveCues = [0, 1, 2, 3, 4].map((sequence) => ({
    ...cue,
    lineId: `line-${sequence}`,
    sequence,
    kind: stageDirections.includes(sequence) ? "stage_direction" : "dialogue",
  })) as typeof cues.cues;
  // The count and the payload are derived from the same five cues, so they agree with each other.
  return {
    verified: {
      archiveSha256: "a".repeat(64),
      manifest: { ...manifest, packageId, cueCount: fiveCues.length },
      cues: { ...cues, cues: fiveCues },
      profiles,
      payload: buildProjectionPayload(fiveCues),
      presets: profiles.profiles.map(({ preset }) => preset),
    },
    showName: "Hamlet",
    cacheReady: true,
    recoveryState: { activeCue: 0, blackoutActive: true },
  };
}

/**
 * The members belong together: the doubles are the very objects that the show state holds, so
 * changing a field on one of them takes effect the next time the show asks.
 */
export type RunningShow = {
  readonly shell: ShellDouble;
  readonly show: ShowState;
  readonly windows: DodazezevWindowManager;
  readonly access: ShowAccessDouble;
  readonly control: ControlSessionDouble;
  readonly qlab: QlabDouble;
  /** States that were passed to the recovery writer. */
  readonly written: PackageRecoveryStateUpdate[];
  readonly answers: WindowAnswers;
  /** Sends a request of the controller window. */
  readonly ask: (request: keyof typeof DODAZEZEV_IPC | WindowRequest, argument?: unknown) => Promise<unknown>;
};

/**
 * Accepts every diagnostics call and keeps nothing.
 */
export const silentDiagnostics: DiagnosticsLog = {
  record: () => undefined,
  observeState: () => undefined,
  flush: async () => undefined,
};

/** Stores that save nothing. */
const emptyStores = (): ShowStores => ({
  packageStore: { noteRecoveryState: () => undefined, updateRecoveryState: async () => ({ updated: true }) },
  packageImporter: {
    // An empty cache: there is nothing to list, and both ways of restoring return null.
    listCached: async () => [],
    restoreActive: async () => null,
    restoreCached: async () => null,
  },
  projectionPresetStore: {
    // Returns a new map on each call, so entries added by one caller do not appear for the next.
    load: async () => new Map(),
    loadForReplacement: async () => new Map(),
    save: async () => undefined,
    delete: async () => undefined,
    deleteReplaced: async () => undefined,
  },
  localePreference: new LocalePreference(),
  preferences: new OperatorPreferences(),
});

/** State before a show is open, with no service running. */
export function emptyShow(stores: Partial<ShowStores> = {}, shell = new ShellDouble()): ShowState {
  // The given stores are spread last, so a test names only those it needs and the rest stay empty.
  return createShowState({
    shell,
    stores: { ...emptyStores(), ...stores },
    diagnostics: silentDiagnostics,
    appBuildLabel: "",
    bridgeRoot: "/program",
  });
}

/** An open and unlocked show, connected to the phones. It isn't live and has no open outputs. */
export function runningShow(stores: Partial<ShowStores> = {}, shell = new ShellDouble()): RunningShow {
  const show = emptyShow(stores, shell);
  const access = new ShowAccessDouble();
  const control = new ControlSessionDouble();
  const qlab = new QlabDouble();
  const written: PackageRecoveryStateUpdate[] = [];
  // Done before the show is opened, so that whatever opening it asks or writes already reaches the
  // doubles.
  replaceParts(show, {
    dozAccess: access,
    recoveryWriter: {
      // The update goes straight into the list, so a test can read it without waiting for a flush.
      enqueue: (update) => written.push(update),
      flush: async () => true,
      reset: () => undefined,
    },
    packageAdmission: { activate: () => undefined, isValid: () => true, trustServiceTime: () => undefined },
  });
  // Copies the idle services and replaces two of them, which leaves the shared constant unchanged.
  show.services = { ...idleServices, connectedControl: control, qlabWorkspace: qlab };
  openShow(show, importedShow());
  const { windows } = show;
  windows.createController();
  // Takes the window created last, so it has to follow createController directly; another window
  // opened in between would be used instead.
  const { page } = shell.windows.last;
  // Accepts either a key of the controller's requests or a request object, which allows requests
  // from outside that table. Both end up as the name that the page invokes.
  const ask: RunningShow["ask"] = (request, argument) =>
    page.invoke((typeof request === "string" ? DODAZEZEV_IPC[request] : request).name, argument);
  const answers = createWindowAnswers(shell.channel, windows);
  return { shell, show, windows, access, control, qlab, written, answers, ask };
}

/** Replaces parts of the show state, including read-only ones. */
export function replaceParts(show: ShowState, parts: Partial<ShowState>): void {
  // The readonly modifier exists only for the type checker, so assigning at run time works.
  Object.assign(show, parts);
}

/** Replaces the open show. */
export function openShow(show: ShowState, imported: ImportedPackage): void {
  const { profiles, manifest } = imported.verified;
  // The package and its settings are replaced before the projection, so that applyProjection works
  // with the new show and not with the previous one. The empty map means that there are no saved
  // presets.
  show.activePackage = imported;
  show.projectionSettings.reset(resolveLocalProjectionProfiles(profiles), new Map(), manifest.languages);
  // Starts at cue 0 in any case; the recovery state of the imported package is not used.
  applyProjection(
    show,
    createRecoveredLocalCueState({
      activeCue: 0,
      cacheReady: imported.cacheReady,
      language: "en",
      presetId: "stalls",
    }),
  );
}

/** Starts or ends the show without the checks and effects of the operator's action. */
export function setLive(show: ShowState, showLive: boolean): void {
  // Keeps the cue, blackout and other settings as they are and changes only the live flag.
  applyProjection(show, { ...show.projectionState, showLive });
}

/**
 * Answers the show's questions about access from a few public fields. The operations do not change
 * these fields themselves: unlock reports success but leaves the status alone, so a test that
 * needs another state sets it.
 */
export class ShowAccessDouble implements ShowAccess {
  status: ReturnType<ShowAccess["snapshot"]> = "admitted";
  isUnlocking = false;
  isEndFailed = false;
  phones: ReturnType<ShowAccess["prepareGoLive"]> = "ready";
  /** Result of the asynchronous operations. A test can delay them or change the show meanwhile. */
  onWait: () => boolean | Promise<boolean> = () => true;

  snapshot = () => this.status;
  lateRefusal = () => null;
  /**
   * A failed end blocks local use even if the status is "admitted". The receipt below depends on
   * the status alone and is still held in that case.
   */
  allowsLocal = () => this.status !== "locked" && !this.isEndFailed;
  unlockPending = () => this.isUnlocking;
  /**
   * Shares its flag with endRecoveryFailed, so the two always give the same answer.
   */
  endCleanupPending = () => this.isEndFailed;
  endRecoveryFailed = () => this.isEndFailed;
  whenEnded = async () => undefined;
  durableReceiptHeld = () => this.status !== "locked";
  unlock = async () => actionResult(true, "ok");
  cancel = async () => undefined;
  waitsForCloud = () => false;
  recoverCloudAdmission = async () => false;
  prepareGoLive = () => this.phones;
  /**
   * Looks up onWait at the time of the call, as end and leave do, so a test can replace it while
   * the show is running.
   */
  startLocalOnly = async () => this.onWait();
  end = async () => this.onWait();
  leave = async () => this.onWait();
  disconnectCloud = async () => undefined;
  reconcileCloudRecovery = () => undefined;
  activate = () => undefined;
  rebindTextOnlyPackage = () => undefined;
}

/**
 * Stands for a connection to the phones that succeeds at once. Its status and confirmations come
 * from public fields, and commands are only listed, so nothing published here changes cloudLive or
 * the other confirmed values.
 */
export class ControlSessionDouble implements ControlSession {
  status: ReturnType<ControlSession["snapshot"]>["status"] = "connected";
  /** End of the intermission that the phones have confirmed. */
  intermissionUntil: number | null = null;
  /**
   * The end that was requested. The public field holds the end that was confirmed, and
   * setIntermission updates them one after the other.
   */
  #intermissionEnd: number | null = null;
  cloudLive: boolean | null = null;
  isEndRetryAvailable = false;
  /** Commands that were sent to the phones, in order. */
  readonly published: { readonly type: string; readonly input: object }[] = [];
  onDisconnect: () => Promise<void> = async () => undefined;

  /**
   * Builds a new object on each call, so a snapshot taken earlier keeps its old values.
   */
  snapshot = () => ({
    status: this.status,
    resyncStatus: "none" as const,
    leaseGeneration: 1,
    viewerCount: 0,
    cloudAckIndex: null,
    cloudPendingIndex: null,
    cloudLive: this.cloudLive,
    cloudBlackout: null,
    intermissionUntil: this.intermissionUntil,
    lastCloudEvent: null,
  });
  qlabPermission: ControlSession["qlabPermission"] = () => "unknown";
  requiresUnlock = () => false;
  connect: ControlSession["connect"] = async () => ({ ok: true });
  hasTerminalAuthorityFailure = () => false;
  waitsForOldLease = () => false;
  /**
   * One flag means that the end is unconfirmed, that it can be retried and, in endBlocksMutation,
   * that changes are blocked.
   */
  endStatus = () => ({ unconfirmed: this.isEndRetryAvailable, retryAvailable: this.isEndRetryAvailable });
  endBlocksMutation = () => this.isEndRetryAvailable;
  intermissionEnd = () => this.#intermissionEnd;
  /**
   * With an end of 5000, intermissionEnd returns 5000 immediately, while the snapshot keeps the
   * old value until the caller has yielded once.
   */
  setIntermission = async (until: number | null) => {
    this.#intermissionEnd = until;
    // Creates the gap between request and confirmation. Without it both values would change in the
    // same step, and a test could not see the state in between.
    await Promise.resolve();
    this.intermissionUntil = until;
    return true;
  };
  publishLocalState: ControlSession["publishLocalState"] = (type, input) => {
    // Stores the input itself and not a copy, so a later change to that object would show in the
    // list.
    this.published.push({ type, input });
  };
  whenPublished = async () => undefined;
  endShow = async () => true;
  /**
   * Calls the current onDisconnect, so a test can delay the disconnection or make it fail.
   */
  disconnect = () => this.onDisconnect();
}

/**
 * A QLab workspace that does no work. A test sets isBusy to simulate authoring and reads
 * input.armed to see whether the show has disarmed it.
 */
export class QlabDouble implements QlabWorkspace {
  isBusy = false;
  readonly input = {
    armed: false,
    // The arrow function keeps this bound to the double, so disarm also works when it is passed on
    // without its object.
    disarm: (): void => {
      this.input.armed = false;
    },
  };

  isAuthoringBusy = () => this.isBusy;
  invalidate = () => undefined;
  reconcile = () => undefined;
  dispose = async () => undefined;
}
