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
  /** Another edition's profile. It is only read. */
  readonly source: string;
  /** This edition's profile. */
  readonly destination: string;
  /** Fails while the program runs that owns the source. */
  readonly assertSourceStopped: () => void | Promise<void>;
  /** Fails while the engine of this process may write into the destination. */
  readonly assertDestinationSessionClosed: () => void | Promise<void>;
  /** Fails when the copied stores can't be used here. It may rewrite what they hold, but not which there are. */
  readonly validate: (stage: string) => Promise<void>;
  readonly maxBytes?: number;
  readonly maxEntries?: number;
};

export type MigrationDecision = "replace-preserving-backup" | "keep-existing";
export type RecoveryResult = "installed" | "rolled-back" | "unchanged-import-blocked";

/**
 * Takes over the profile of another edition, whole or not at all. Wherever the process ends, the profile is the one
 * before after the next `recover`, unless the whole new one was already in place and proven.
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
    } catch {
      // The last record may stand although writing it failed: then the import is done.
      if ((await this.recover()) !== "installed") throw new ProfileMigrationError("INSTALL_ROLLED_BACK");
    }
  }

  /** Settles what an interrupted import has left. It only ever goes back, so it may itself be interrupted. */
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

  /** Copies and validates the stores beside the profile. Nothing of the profile is touched. */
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

  /** Puts one store back. What lies there must be known to the journal, or nothing more is moved. */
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
