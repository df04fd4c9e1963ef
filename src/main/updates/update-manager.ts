import { rm } from "node:fs/promises";
import type { SignedUpdateFeed, UpdateRelease } from "@lanternquill/updates/update-feed";
import type { UpdateKind } from "../../common/contract/requests/update-requests";
import { NativeUpdatePendingError } from "./native-update-pending-error";
import { verifyStagedArchive } from "./release-archive";
import { mayInstall, NO_OFFER, offerOf, releaseId, type UpdateState } from "./release-offer";
import { UpdateService, type UpdateServiceOptions } from "./update-service";

type UpdateFailureCode = "update_unavailable" | "update_blocked_live" | "update_failed";

export type UpdateResult = { readonly ok: true } | { readonly ok: false; readonly code: UpdateFailureCode };

export type UpdateManagerOptions = UpdateServiceOptions & {
  readonly enabled: boolean;
  readonly revealFile: (filePath: string) => void;
  readonly onChanged: () => void;
  /** Whether an older release can read the current profile. Without this function, no rollback is possible. */
  readonly isRollbackCompatible?: (release: UpdateRelease) => Promise<boolean>;
  /**
   * Passes an archive to the system's updater. Calls `authorize` at the last moment at which the installation can be
   * stopped.
   */
  readonly install?: (archivePath: string, release: UpdateRelease, authorize: () => void) => Promise<void>;
};

/**
 * Finds, downloads and installs the releases of the signed feed. Feed, archive, profile and the operator's choice are
 * verified again before each step that relies on them. Errors aren't logged here, because each request's result is
 * recorded by the diagnostics.
 */
export class UpdateManager {
  readonly #options: UpdateManagerOptions;
  readonly #service: UpdateService;
  /** The last verified feed. */
  #feed: SignedUpdateFeed | null = null;
  #stagedPath: string | null = null;
  /** True during an installation. Stays true if the system may have the update. */
  #isInstalling = false;
  #state: UpdateState;

  constructor(options: UpdateManagerOptions) {
    this.#options = options;
    this.#service = new UpdateService(options);
    this.#state = {
      ...NO_OFFER,
      status: options.enabled ? "idle" : "unavailable",
      stagedVersion: null,
      stagedKind: null,
      canInstall: options.enabled && options.install !== undefined,
    };
  }

  snapshot(): UpdateState {
    return { ...this.#state };
  }

  installationBusy(): boolean {
    return this.#isInstalling;
  }

  async check(): Promise<UpdateResult> {
    if (this.#isInstalling) return refused("update_failed");
    if (!this.#options.enabled) return refused("update_unavailable");
    if (this.#blockIfLive()) return refused("update_blocked_live");
    if (this.#isRequesting()) return refused("update_failed");
    this.#patch({ ...NO_OFFER, status: "checking" });
    try {
      const feed = await this.#service.requestFeed();
      this.#feed = null;
      if (this.#blockIfLive()) return refused("update_blocked_live");
      this.#feed = feed;
      this.#patch(offerOf(feed, this.#options.currentVersion));
      return { ok: true };
    } catch {
      this.#feed = null;
      return this.#fail();
    }
  }

  /** Downloads a release for the user to install by hand. */
  async download(kind: UpdateKind): Promise<UpdateResult> {
    if (this.#isInstalling) return refused("update_failed");
    if (!this.#options.enabled || !this.#feed) return refused("update_unavailable");
    if (this.#blockIfLive()) return refused("update_blocked_live");
    if (this.#isRequesting()) return refused("update_failed");
    const release = this.#feed.payload[kind];
    // The previous release can always be downloaded.
    const isOffered = release && (kind === "previous" || this.#mayInstall(kind, release));
    if (!isOffered) return refused("update_unavailable");
    this.#patch({ status: "downloading", stagedKind: kind });
    try {
      const archivePath = await this.#service.requestArchive(release);
      if (this.#blockIfLive()) {
        this.#clearStaged();
        await rm(archivePath, { force: true });
        return refused("update_blocked_live");
      }
      this.#stagedPath = archivePath;
      this.#patch({ status: "ready", stagedVersion: release.version, stagedKind: kind });
      return { ok: true };
    } catch {
      this.#clearStaged();
      return this.#fail();
    }
  }

  async revealStaged(): Promise<UpdateResult> {
    if (this.#isInstalling) return refused("update_failed");
    if (this.#blockIfLive()) return refused("update_blocked_live");
    const { status, stagedKind } = this.#state;
    const release = stagedKind && this.#feed?.payload[stagedKind];
    const archivePath = this.#stagedPath;
    if (!archivePath || status !== "ready" || !release) return refused("update_unavailable");
    try {
      await verifyStagedArchive(archivePath, release);
    } catch {
      this.#clearStaged();
      this.#patch({ status: "error" });
      return refused("update_failed");
    }
    if (this.#blockIfLive()) return refused("update_blocked_live");
    this.#options.revealFile(archivePath);
    return { ok: true };
  }

  /** Installs exactly the release that the operator has confirmed by its candidate id. */
  async install(kind: UpdateKind, candidateId: string): Promise<UpdateResult> {
    const { enabled, install } = this.#options;
    if (!enabled || !install || !this.#feed) return refused("update_unavailable");
    if (this.#blockIfLive()) return refused("update_blocked_live");
    if (this.#isInstalling || this.#isRequesting()) return refused("update_failed");
    const release = this.#feed.payload[kind];
    const isConfirmed = release && releaseId(release) === candidateId && this.#mayInstall(kind, release);
    if (!isConfirmed) return refused("update_unavailable");
    this.#isInstalling = true;
    try {
      this.#stagedPath = await this.#prepareInstallation(kind, release);
      this.#patch({ status: "installing", stagedVersion: release.version, stagedKind: kind });
      await install(this.#stagedPath, release, () => this.#authorize(kind, candidateId));
      // The program is about to quit, so `#isInstalling` stays true and nothing else can begin.
      return { ok: true };
    } catch (error) {
      if (error instanceof NativeUpdatePendingError) {
        this.#patch({ status: "restart_required", canInstall: false });
        return refused("update_failed");
      }
      this.#isInstalling = false;
      return this.#fail();
    }
  }

  /** Returns the path of an archive that is verified and ready for the system. */
  async #prepareInstallation(kind: UpdateKind, release: UpdateRelease): Promise<string> {
    this.#service.verifyAgain(this.#feed);
    if (kind === "previous") await this.#assertProfileFits(release);
    this.#patch({ status: "downloading", stagedKind: kind });

    const staged = this.#state.stagedVersion === release.version ? this.#stagedPath : null;
    const archivePath = staged ?? (await this.#service.requestArchive(release));
    try {
      await verifyStagedArchive(archivePath, release);
    } catch (error) {
      // Download the archive again next time, instead of failing with the same file forever.
      if (staged) this.#clearStaged();
      throw error;
    }
    if (kind === "previous") await this.#assertProfileFits(release);
    this.#service.verifyAgain(this.#feed);
    if (this.#options.isLive()) throw new Error("update_blocked");
    return archivePath;
  }

  async #assertProfileFits(release: UpdateRelease): Promise<void> {
    if (!(await this.#options.isRollbackCompatible?.(release))) throw new Error("rollback_incompatible");
  }

  #authorize(kind: UpdateKind, candidateId: string): void {
    const release = this.#feed?.payload[kind];
    const isUnchanged = this.#isInstalling && release && releaseId(release) === candidateId;
    if (!isUnchanged || this.#options.isLive()) throw new Error("update_authorization_changed");
    this.#service.verifyAgain(this.#feed);
  }

  #mayInstall(kind: UpdateKind, release: UpdateRelease): boolean {
    const { currentVersion, isRollbackCompatible } = this.#options;
    return mayInstall(kind, release, currentVersion) && (kind === "current" || !!isRollbackCompatible);
  }

  #isRequesting(): boolean {
    return this.#state.status === "checking" || this.#state.status === "downloading";
  }

  #blockIfLive(): boolean {
    const isLive = this.#options.isLive();
    if (isLive) this.#patch({ status: "blocked_live" });
    return isLive;
  }

  #clearStaged(): void {
    this.#stagedPath = null;
    this.#patch({ stagedVersion: null, stagedKind: null });
  }

  #fail(): UpdateResult {
    if (this.#blockIfLive()) return refused("update_blocked_live");
    this.#patch({ status: "error" });
    return refused("update_failed");
  }

  #patch(change: Partial<UpdateState>): void {
    this.#state = { ...this.#state, ...change };
    this.#options.onChanged();
  }
}

function refused(code: UpdateFailureCode): UpdateResult {
  return { ok: false, code };
}
