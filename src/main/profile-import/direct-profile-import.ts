import { mkdtempSync } from "node:fs";
import { lstat, mkdir, readdir, realpath } from "node:fs/promises";
import path from "node:path";
import { resolveDodazezevUiLocale } from "../../common/ui-locale";
import type { Shell } from "../../shell/contract";
import { readLocaleChoice } from "../preferences/locale-preference";
import type { BuildProfile } from "../program/build-profile";
import { isSelfCheckRun } from "../program/self-check-run";
import { ImportDialogs } from "./import-dialogs";
import { createMigrationDialogHost } from "./migration-dialog-host";
import { TRANSACTION_FOLDER } from "./migration-journal";
import { authorizeMigrationSource, migrationSourcePresent } from "./migration-source";
import { mayExist, mayHoldStores, mayNeedRecovery, migrationStartupRequired } from "./migration-start";
import { exists } from "./owned-files";
import { ProfileMigration } from "./profile-migration";
import { ProfileMigrationError } from "./profile-migration-error";
import { STORES } from "./profile-stores";
import { isImportBlockedForGood } from "./retained-attempts";

const IMPORT_SWITCH = "migrate-store-data";
const SKIP_SWITCH = "skip-store-import-once";
const SESSION_FOLDER_PREFIX = "orrivane-migration-session-";

export type ProfileImportOptions = {
  readonly shell: Pick<Shell, "application" | "facts" | "displays" | "windows" | "dialogs" | "desktop">;
  readonly profile: Pick<BuildProfile, "bundleId" | "distribution" | "userDataDirectoryName">;
  /** Whether the App Store edition of the program is running on this computer. */
  readonly isOtherEditionRunning: () => boolean;
  /** Checks a copied profile and adapts it to this edition. Rejects if that is impossible. */
  readonly validate: (stage: string) => Promise<void>;
  /** The command line arguments of this process. */
  readonly programArguments?: readonly string[];
};

/**
 * Imports the profile of the App Store edition, either before the console opens or when the operator asks for it. If
 * the profile may change, the browser engine runs on a temporary one, and the program restarts afterwards.
 */
export class DirectProfileImport {
  readonly #options: ProfileImportOptions;
  #isolatedMigrationSession = false;
  #importAvailable = true;
  #isAsking = false;

  constructor(options: ProfileImportOptions) {
    this.#options = options;
  }

  /** Decides whether the browser engine may open the profile. Must be called before the shell is ready. */
  configureDirectMigrationSession(): void {
    const { application, facts } = this.#options.shell;
    if (!this.#isDirectMacBuild() || isSelfCheckRun()) return;
    if (application.isReady) throw new ProfileMigrationError("SESSION_TOO_LATE");
    const profileRoot = application.userDataFolder;
    const isRequired = migrationStartupRequired({
      explicit: this.#isGiven(IMPORT_SWITCH),
      skipOffer: this.#isGiven(SKIP_SWITCH),
      recovery: mayNeedRecovery(profileRoot),
      hasStores: mayHoldStores(profileRoot),
      sourcePossible: mayExist(this.#source),
    });
    if (!isRequired) return;
    application.setSessionDataFolder(mkdtempSync(path.join(facts.folders.temporary, SESSION_FOLDER_PREFIX)));
    this.#isolatedMigrationSession = true;
  }

  migrationSessionIsolated(): boolean {
    return this.#isolatedMigrationSession;
  }

  /** Whether the File menu offers the import. */
  directProfileImportAvailable(): boolean {
    return this.#importAvailable;
  }

  /**
   * Runs an import or recovery at program start. Resolves to true if the program is restarting and this start has to
   * end.
   */
  async prepareDirectProfileMigration(): Promise<boolean> {
    await this.performDirectProfileMigration();
    if (!this.migrationSessionIsolated()) return false;
    this.#restartWith(SKIP_SWITCH);
    return true;
  }

  async performDirectProfileMigration(): Promise<void> {
    const { shell } = this.#options;
    if (!this.#isDirectMacBuild() || isSelfCheckRun()) return;
    // The folder doesn't exist at the first start.
    await mkdir(shell.application.userDataFolder, { recursive: true, mode: 0o700 });
    const destination = await realpath(shell.application.userDataFolder);
    const migration = this.#openMigration(destination);
    if (await exists(path.join(destination, TRANSACTION_FOLDER))) {
      const isWithdrawn = !this.migrationSessionIsolated() && isImportBlockedForGood(destination);
      this.#importAvailable = !isWithdrawn && (await recoverProfileBeforeStartup(migration));
      if (!this.#importAvailable) return;
    }
    if (!this.#isGiven(IMPORT_SWITCH)) {
      if (this.#isGiven(SKIP_SWITCH) || (await holdsAnyStore(destination))) return;
    }
    if (!(await migrationSourcePresent(() => exists(this.#source)))) return;
    await this.#withDialogs((dialogs) => this.#offer(migration, destination, dialogs));
  }

  /** Handles the menu command: asks whether to restart for the import. */
  async requestDirectProfileMigration(blocked: () => boolean): Promise<void> {
    if (this.#isAsking || !this.#importAvailable || !this.#isDirectMacBuild()) return;
    this.#isAsking = true;
    const isConfirmed = await this.#withDialogs(async (dialogs) => {
      if (blocked()) {
        await dialogs.showBlocked();
        return false;
      }
      // Check again, because the show may have gone live while the question was open.
      return (await dialogs.confirmRestart()) && !blocked();
    }).finally(() => {
      this.#isAsking = false;
    });
    if (isConfirmed) this.#restartWith(IMPORT_SWITCH);
  }

  async #offer(migration: ProfileMigration, destination: string, dialogs: ImportDialogs): Promise<void> {
    if (!(await dialogs.offer())) return;
    try {
      this.#assertSourceStopped();
      if (!(await this.#authorizeSource(dialogs))) return;
      await migration.migrate("replace-preserving-backup");
      this.#importAvailable = false;
    } catch (error) {
      if (await exists(path.join(destination, TRANSACTION_FOLDER))) {
        this.#importAvailable = await recoverProfileBeforeStartup(migration);
      }
      await dialogs.showFailed(error);
    }
  }

  #authorizeSource(dialogs: ImportDialogs): Promise<boolean> {
    const source = this.#source;
    const probe = async () => {
      await lstat(source);
      await readdir(source);
    };
    return authorizeMigrationSource(source, probe, () => dialogs.chooseFolder(source));
  }

  #openMigration(destination: string): ProfileMigration {
    return new ProfileMigration({
      source: this.#source,
      destination,
      assertSourceStopped: () => this.#assertSourceStopped(),
      assertDestinationSessionClosed: () => {
        if (!this.migrationSessionIsolated()) throw new ProfileMigrationError("SESSION_OPEN");
      },
      validate: this.#options.validate,
    });
  }

  #assertSourceStopped(): void {
    if (this.#options.isOtherEditionRunning()) throw new ProfileMigrationError("SOURCE_RUNNING");
  }

  async #withDialogs<Result>(show: (dialogs: ImportDialogs) => Promise<Result>): Promise<Result> {
    const { shell } = this.#options;
    const host = createMigrationDialogHost(shell);
    try {
      return await show(new ImportDialogs(shell.dialogs, this.#locale));
    } finally {
      host.destroy();
    }
  }

  #restartWith(name: string): void {
    const { shell, programArguments = process.argv.slice(2) } = this.#options;
    const others = programArguments.filter(
      (text) => text !== `--${IMPORT_SWITCH}` && text !== `--${SKIP_SWITCH}`,
    );
    shell.application.relaunch([...others, `--${name}`]);
    shell.application.quit();
  }

  #isGiven(name: string): boolean {
    return this.#options.shell.facts.commandLineSwitch(name) !== null;
  }

  #isDirectMacBuild(): boolean {
    const { shell, profile } = this.#options;
    const { isPackaged, platform, isAppStoreBuild } = shell.facts;
    return isPackaged && platform === "darwin" && !isAppStoreBuild && profile.distribution === "direct";
  }

  /** The App Store edition's profile, which macOS keeps in a separate container. */
  get #source(): string {
    const { shell, profile } = this.#options;
    const container = path.join(shell.facts.folders.home, "Library/Containers", profile.bundleId);
    return path.join(container, "Data/Library/Application Support", profile.userDataDirectoryName);
  }

  get #locale(): string {
    const { application, desktop } = this.#options.shell;
    const choice = readLocaleChoice(path.join(application.userDataFolder, "locale-preference-v1.json"));
    return resolveDodazezevUiLocale(choice ?? desktop.systemLocale);
  }
}

/** Recovers an interrupted import. Resolves to true if a new import is possible. */
export async function recoverProfileBeforeStartup(
  migration: Pick<ProfileMigration, "recover">,
): Promise<boolean> {
  return (await migration.recover()) === "rolled-back";
}

async function holdsAnyStore(profileRoot: string): Promise<boolean> {
  for (const name of STORES) if (await exists(path.join(profileRoot, name))) return true;
  return false;
}
