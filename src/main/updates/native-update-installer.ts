import type { UpdateRelease } from "@lanternquill/updates/update-feed";
import type { Application, SystemUpdater } from "../../shell/contract";
import { openLoopbackFeed } from "./loopback-feed";
import { holdsArchive, openReleaseArchive } from "./release-archive";
import { handOverToSystem } from "./system-hand-over";

export type NativeUpdateInstallerOptions = {
  readonly updater: SystemUpdater;
  readonly application: Pick<Application, "on">;
  /** Whether the program must not be changed now, for example during a show. */
  readonly blocked: () => boolean;
  /** Saves the state of the show. Rejects if that fails. */
  readonly flush: () => Promise<void>;
  /** Whether the release can read the saved data. */
  readonly validateAfterFlush?: (release: UpdateRelease) => Promise<boolean>;
  readonly timeoutMs?: number;
  readonly handoffTimeoutMs?: number;
};

/** Passes a downloaded archive to the system's updater, which replaces the running program. */
export class NativeUpdateInstaller {
  readonly #options: NativeUpdateInstallerOptions;
  #isBusy = false;

  constructor(options: NativeUpdateInstallerOptions) {
    this.#options = options;
  }

  /**
   * Resolves when the program is quitting for the update. `authorize` may throw to stop the installation just before
   * the system gets the update.
   */
  async install(
    archivePath: string,
    release: UpdateRelease,
    authorize: () => void = () => undefined,
  ): Promise<void> {
    if (this.#isBusy || this.#options.blocked()) throw new Error("update_unavailable");
    this.#isBusy = true;
    try {
      await this.#installArchive(archivePath, release, authorize);
    } finally {
      this.#isBusy = false;
    }
  }

  async #installArchive(archivePath: string, release: UpdateRelease, authorize: () => void): Promise<void> {
    const { updater, application, blocked, flush, validateAfterFlush } = this.#options;
    const { timeoutMs = 10 * 60_000, handoffTimeoutMs = 15_000 } = this.#options;
    const file = await openReleaseArchive(archivePath);
    try {
      const isSigned = await holdsArchive(file, release.archive);
      if (!isSigned || blocked()) throw new Error("update_archive_invalid");
      await flush();
      if (validateAfterFlush && !(await validateAfterFlush(release))) {
        throw new Error("update_profile_incompatible");
      }
      if (blocked()) throw new Error("update_blocked");
      const feed = await openLoopbackFeed({ file, release, isBlocked: blocked });
      try {
        await handOverToSystem(feed.url, {
          updater,
          application,
          isBlocked: blocked,
          stagingTimeoutMs: timeoutMs,
          quitTimeoutMs: handoffTimeoutMs,
          authorize,
        });
      } finally {
        await feed.close();
      }
    } finally {
      await file.close();
    }
  }
}
