import { readdir } from "node:fs/promises";
import path from "node:path";
import {
  isRecordName,
  type MigrationEntries,
  readMigrationJournal,
  TRANSACTION_FOLDER,
  writeMigrationJournal,
} from "./migration-journal";
import {
  assertOwnedProfileRoot,
  checkAncestors,
  checkDirectory,
  exists,
  move,
  privateDir,
} from "./owned-files";
import { demand, ProfileMigrationError } from "./profile-migration-error";
import { STORES } from "./profile-stores";
import { archiveUnpreparedAttempt, retainAttempt } from "./retained-attempts";
import { StoreCopy } from "./store-copy";
import { areSameHashes, hashStores, holdsStores, type StoreHashes, TREE_LIMITS } from "./store-hashes";

export type ProfileMigrationOptions = {
  /** The other edition's profile, which is only read. */
  readonly source: string;
  /** This edition's profile. */
  readonly destination: string;
  /** Throws while the other edition is running. */
  readonly assertSourceStopped: () => void | Promise<void>;
  /** Throws while this process's browser engine may write to the destination. */
  readonly assertDestinationSessionClosed: () => void | Promise<void>;
  /** Rejects if this edition can't use the copied stores. May change their content, but not add or remove any. */
  readonly validate: (stage: string) => Promise<void>;
  readonly maxBytes?: number;
  readonly maxEntries?: number;
};

export type MigrationDecision = "replace-preserving-backup" | "keep-existing";
export type RecoveryResult = "installed" | "rolled-back" | "unchanged-import-blocked";

/**
 * Imports the profile of another edition, either completely or not at all. If the process is killed at any point, the
 * next `recover` restores the old profile, unless the new one was already complete and verified.
 */
export class ProfileMigration {
  readonly #options: ProfileMigrationOptions;
  readonly #limits;
  readonly #folder: string;

  constructor(options: ProfileMigrationOptions) {
    const { source, destination } = options;
    const areAbsolute = path.isAbsolute(source) && path.isAbsolute(destination);
    demand(areAbsolute && path.resolve(source) !== path.resolve(destination), "INVALID_ROOT");
    const { maxBytes = TREE_LIMITS.maxBytes, maxEntries = TREE_LIMITS.maxEntries } = options;
    this.#options = options;
    this.#limits = { maxBytes, maxEntries };
    this.#folder = path.join(destination, TRANSACTION_FOLDER);
  }

  async migrate(decision: MigrationDecision): Promise<void> {
    const { source, destination, assertSourceStopped } = this.#options;
    await this.#preflight();
    if (await exists(this.#folder)) {
      const isRolledBack = (await this.#hasRecord()) && (await this.#phase()) === "rolled-back";
      const isSetAside = isRolledBack
        ? await retainAttempt(destination)
        : await archiveUnpreparedAttempt(destination, this.#limits);
      demand(isSetAside, "RETAINED_ATTEMPT_LIMIT");
    }
    const sourceHashes = await this.#hash(source);
    const oldHashes = await this.#hash(destination);
    demand(holdsStores(sourceHashes), "SOURCE_EMPTY");
    demand(decision === "replace-preserving-backup" || !holdsStores(oldHashes), "DESTINATION_CONFLICT");

    const stagedHashes = await this.#stage(sourceHashes);
    await this.#preflight();
    const isInputSame =
      areSameHashes(await this.#hash(source), sourceHashes) &&
      areSameHashes(await this.#hash(destination), oldHashes);
    demand(isInputSame, "INPUT_CHANGED");

    const entries = STORES.map((name) => ({
      name,
      source: sourceHashes[name],
      old: oldHashes[name],
      staged: stagedHashes[name],
    }));
    await writeMigrationJournal(this.#folder, "prepared", entries);
    await writeMigrationJournal(this.#folder, "installing", entries);
    try {
      await this.#install(entries);
      demand(areSameHashes(await this.#hash(destination), stagedHashes), "INSTALLED_CHANGED");
      await assertSourceStopped();
      await writeMigrationJournal(this.#folder, "installed", entries);
    } catch (cause) {
      // The last record may have been written in spite of the error. Then the import is complete.
      if ((await this.recover()) !== "installed")
        throw new ProfileMigrationError("INSTALL_ROLLED_BACK", { cause });
    }
  }

  /** Undoes an interrupted import. May itself be interrupted and repeated. */
  async recover(): Promise<RecoveryResult> {
    const { destination, assertDestinationSessionClosed } = this.#options;
    await assertOwnedProfileRoot(destination);
    if (!(await this.#hasRecord())) {
      await assertDestinationSessionClosed();
      const isSetAside = await archiveUnpreparedAttempt(destination, this.#limits);
      return isSetAside ? "rolled-back" : "unchanged-import-blocked";
    }
    const { phase, entries } = await readMigrationJournal(this.#folder);
    if (phase === "installed" || phase === "rolled-back") return phase;

    await assertDestinationSessionClosed();
    await writeMigrationJournal(this.#folder, "rolling-back", entries);
    for (const entry of entries.toReversed()) await this.#restore(entry);
    const restored = await this.#hash(destination);
    demand(
      entries.every(({ name, old }) => restored[name] === old),
      "ROLLBACK_CHANGED",
    );
    await writeMigrationJournal(this.#folder, "rolled-back", entries);
    return "rolled-back";
  }

  async #preflight(): Promise<void> {
    const { source, destination, assertSourceStopped, assertDestinationSessionClosed } = this.#options;
    await checkAncestors(source);
    await checkAncestors(destination);
    await checkDirectory(source);
    await checkDirectory(destination);
    await assertSourceStopped();
    await assertDestinationSessionClosed();
  }

  /** Copies and validates the stores in a separate folder, without changing the profile. */
  async #stage(sourceHashes: StoreHashes): Promise<StoreHashes> {
    const { source, validate } = this.#options;
    const stage = this.#in("stage");
    for (const folder of [this.#folder, stage, this.#in("backup"), this.#in("displaced")]) {
      await privateDir(folder);
    }
    const pass = new StoreCopy(this.#limits);
    for (const name of STORES) {
      if (sourceHashes[name] !== null) await pass.copy(path.join(source, name), path.join(stage, name));
    }
    const isFaithful =
      areSameHashes(await this.#hash(stage), sourceHashes) &&
      areSameHashes(await this.#hash(source), sourceHashes);
    demand(isFaithful, "SOURCE_CHANGED");

    await validate(stage);
    const stagedHashes = await this.#hash(stage);
    const isSameSet = STORES.every((name) => (stagedHashes[name] === null) === (sourceHashes[name] === null));
    demand(isSameSet, "VALIDATOR_CHANGED_STORE_SET");
    return stagedHashes;
  }

  async #install(entries: MigrationEntries): Promise<void> {
    const { destination, assertSourceStopped } = this.#options;
    for (const { name, old, staged } of entries) {
      await assertSourceStopped();
      const place = path.join(destination, name);
      if (old !== null) await move(place, this.#in("backup", name));
      if (staged !== null) await move(this.#in("stage", name), place);
    }
  }

  /**
   * Restores one store, depending on how far the import has come:
   * - The profile has the old store, and there is no backup: nothing to do.
   * - The profile has no store: move the backup back.
   * - The profile has the new store: move it away, then move the backup back, if there is one.
   * Throws for any other content, which the journal doesn't know.
   */
  async #restore({ name, old, staged }: MigrationEntries[number]): Promise<void> {
    const { destination } = this.#options;
    const current = (await this.#hash(destination))[name];
    const saved = (await this.#hash(this.#in("backup")))[name];
    const moved = (await this.#hash(this.#in("displaced")))[name];
    demand(moved === null || moved === staged, "ROLLBACK_UNKNOWN_STATE");
    if (current === old && saved === null) return;
    demand(saved === old && (current === null || current === staged), "ROLLBACK_UNKNOWN_STATE");

    const place = path.join(destination, name);
    if (current !== null) {
      demand(moved === null, "ROLLBACK_DUPLICATE");
      await move(place, this.#in("displaced", name));
    }
    if (saved !== null) await move(this.#in("backup", name), place);
  }

  async #hasRecord(): Promise<boolean> {
    return (await readdir(this.#folder)).some(isRecordName);
  }

  async #phase() {
    return (await readMigrationJournal(this.#folder)).phase;
  }

  #hash(root: string): Promise<StoreHashes> {
    return hashStores(root, this.#limits);
  }

  #in(...place: readonly string[]): string {
    return path.join(this.#folder, ...place);
  }
}
