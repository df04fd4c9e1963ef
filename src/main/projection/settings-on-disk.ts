/*
 * Keeps the operator's settings in JSON files and gives them back when a show is opened. Each
 * public operation on the files takes its turn in one queue, so a load sees the saves that were
 * requested before it. A load first looks for the file whose name belongs to the output and
 * revision, and searches the folder for records with older names only if that file is missing. A
 * record counts only if its content fits the package as well as its name does. When a package is
 * replaced, the settings are loaded for the old one, filtered by the rules of the new one, and
 * saved again under its names.
 */
import { mkdir, readFile, rm, stat } from "node:fs/promises";
import path from "node:path";
import { isDeepStrictEqual } from "node:util";
import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type { ProjectionSettings } from "@lanternquill/projection-core/settings/output-setup";
import {
  PROJECTION_PRESET_PERSISTENCE_RECORD_KIND,
  PROJECTION_PRESET_PERSISTENCE_SCHEMA_VERSION,
} from "@lanternquill/projection-core/settings/preset";
import type { ShowPackageProfilesV1 } from "@lanternquill/projection-core/show-package/documents";
import type { ShowPackageManifestV1 } from "@lanternquill/projection-core/show-package/manifest";
import { flushFolder, replaceFile } from "../disk/replace-file";
import { SerialQueue } from "../disk/serial-queue";
import { isSameShow } from "../packages/same-show";
import { isLegacyPresetRecordOf, readPresetRecords, type StoredPresetRecord } from "./legacy-preset-records";
import {
  isPresetRecordOf,
  MAX_RECORD_BYTES,
  type NativePresetRecord,
  NativePresetRecordSchema,
  type PresetOwner,
  parsePresetRecord,
  presetRecordName,
  presetRecordScope,
} from "./preset-record";
import { ProjectionSettingsStore, type SettingsByOutput } from "./settings-in-force";

/** Reading more files would delay the opening of a show by seconds. */
const MAX_SEARCHED_FILES = 4096;

interface PresetStoreOptions {
  /**
   * Needn't exist: a deletion creates it.
   */
  readonly rootDir: string;
  /** Version of the program, saved in every record. */
  readonly appBuildId: string;
  /**
   * Clock in milliseconds. `Date.now` is used if it is omitted.
   */
  readonly now?: () => number;
}

/**
 * Saves the operator's settings on this computer, in one file for each output of each revision of a show. A record
 * expires together with its package.
 */
export class NativeProjectionPresetStore {
  readonly #options: PresetStoreOptions;
  /**
   * Code that runs in this queue must not wait for another public method of the same store,
   * because that one would wait for its own turn. This is why `loadForReplacement` isn't queued as
   * a whole.
   */
  readonly #queue = new SerialQueue();

  constructor(options: PresetStoreOptions) {
    this.#options = options;
  }

  /** Omits outputs without a valid record. They keep the package's look. */
  load(
    owner: PresetOwner,
    profiles: ShowPackageProfilesV1,
    validAt: number = this.#now(),
  ): Promise<SettingsByOutput> {
    return this.#queue.run(async () => {
      const settings = new Map<ProjectionOutputId, ProjectionSettings>();
      // Read at most once for all outputs, because the folder can contain thousands of files.
      let folder: Promise<readonly StoredPresetRecord[]> | undefined;
      // Called only for an output that has no file of its own, so usually the folder isn't
      // searched at all.
      const readFolder = () => {
        // Keeps the promise, not its result. If the search fails, that is remembered too, and the
        // outputs that need it are omitted.
        folder ??= readPresetRecords(this.#options.rootDir, MAX_SEARCHED_FILES);
        return folder;
      };
      for (const { outputId } of profiles.outputs) {
        // A damaged, oversized or foreign record makes `#readRecord` throw. Caught here for each
        // output, it costs only that output its settings.
        const record = await this.#readRecord(owner, outputId, validAt, readFolder).catch(() => null);
        if (record) settings.set(outputId, { preset: record.preset, setup: record.setup });
      }
      return settings;
    });
  }

  /**
   * Loads the settings for a package that replaces another one. If both belong to the same show, the settings of the old
   * package are first saved for the new one, as far as its profiles allow.
   */
  async loadForReplacement(
    previous: PresetOwner | null,
    next: ShowPackageManifestV1,
    profiles: ShowPackageProfilesV1,
  ): Promise<SettingsByOutput> {
    // Without a previous package, or with one of another show, nothing is inherited and only the
    // new package's own records are loaded.
    if (previous && isSameShow(previous.source, next.source)) {
      // Serves only as a filter: its `reset` drops settings that the new package doesn't allow,
      // such as those with another preset ID or a language that isn't in the list.
      const inherited = new ProjectionSettingsStore();
      // Includes expired records, because a package is often renewed after it has expired.
      const saved = await this.load(previous, profiles, Number.NEGATIVE_INFINITY);
      inherited.reset(profiles, saved, next.languages);
      // Nothing was edited or kept in this store, so these are just the saved settings that
      // passed. Outputs with the package's look are left out and get no record.
      for (const [outputId, settings] of inherited.configured(profiles.outputs).settingsByOutput) {
        // Replaces a record that the new revision may already have for this output. If a save
        // fails, the whole call fails, for instance when the new package has expired.
        await this.save(next, outputId, settings);
      }
    }
    // Read from disk again, so that records which the new revision already had for other outputs
    // are included.
    return this.load(next, profiles);
  }

  save(
    manifest: ShowPackageManifestV1,
    outputId: ProjectionOutputId,
    settings: ProjectionSettings,
  ): Promise<void> {
    return this.#queue.run(async () => {
      const now = this.#now();
      // The record gets the same expiry as the package, so it would be invalid as soon as it is
      // written. A package that ends exactly now is refused too.
      if (Date.parse(manifest.notAfter) <= now) {
        throw new Error("Projection preset cannot outlive its signed show package.");
      }
      // Throws on invalid settings before a file is touched.
      const record = NativePresetRecordSchema.parse({
        kind: PROJECTION_PRESET_PERSISTENCE_RECORD_KIND,
        schemaVersion: PROJECTION_PRESET_PERSISTENCE_SCHEMA_VERSION,
        source: "local",
        scope: presetRecordScope(manifest, outputId),
        build: { appBuildId: this.#options.appBuildId },
        savedAt: new Date(now).toISOString(),
        expiresAt: manifest.notAfter,
        preset: settings.preset,
        setup: settings.setup,
      });
      const text = `${JSON.stringify(record, null, 2)}\n`;
      // Counts bytes, not characters: an "ö" takes two. `#readRecord` has the same limit, so a
      // record that it would refuse is never written.
      if (Buffer.byteLength(text) > MAX_RECORD_BYTES) {
        throw new Error("Projection preset record exceeds the local size limit.");
      }
      // The callback reads the written file and parses it in the way a load does, so it throws if
      // the text can't be loaded again.
      await replaceFile(this.#recordPath(manifest, outputId), text, async (written) => {
        parsePresetRecord(await readFile(written, "utf8"));
      });
    });
  }

  delete(owner: PresetOwner, outputId: ProjectionOutputId): Promise<void> {
    return this.#queue.run(async () => {
      const { rootDir } = this.#options;
      // The folder is missing if nothing was ever saved, and the next steps need it. Only the
      // user's own account gets access to it.
      await mkdir(rootDir, { recursive: true, mode: 0o700 });
      // Reads the whole folder, without the limit of a load: an old record that was overlooked
      // would come into use again once the current one is gone. If reading fails, nothing has been
      // deleted yet.
      const stored = await readPresetRecords(rootDir);
      await rm(this.#recordPath(owner, outputId), { force: true });
      // No point in time is too late for this search, so expired records are deleted as well.
      for (const { file } of this.#legacyRecords(stored, owner, outputId, Number.NEGATIVE_INFINITY))
        await rm(file);
      await flushFolder(rootDir);
    });
  }

  /** Deletes the records of all packages that this one has replaced on this computer. */
  deleteReplaced(current: PresetOwner): Promise<void> {
    return this.#queue.run(async () => {
      for (const entry of await readPresetRecords(this.#options.rootDir)) {
        const { scope } = entry.record;
        // The scope names the tenant, show, job and output, but not the revision. Taking the
        // output from the record itself leaves the other three to be compared.
        const isOfDeployment = isDeepStrictEqual(scope, presetRecordScope(current, scope.outputId));
        // The revision is part of what the file name is made from, so the name shows whether a
        // record belongs to the current package. Records with an older kind of name are in use
        // too.
        const isInUse =
          entry.file === this.#recordPath(current, scope.outputId) ||
          isLegacyPresetRecordOf(entry, current, scope.outputId);
        if (isOfDeployment && !isInUse) await rm(entry.file, { force: true });
      }
    });
  }

  async #readRecord(
    owner: PresetOwner,
    outputId: ProjectionOutputId,
    validAt: number,
    readFolder: () => Promise<readonly StoredPresetRecord[]>,
  ): Promise<NativePresetRecord | null> {
    const file = this.#recordPath(owner, outputId);
    const size = await sizeOf(file);
    // Older names count only if the current file doesn't exist. A damaged current file throws
    // below instead of bringing back older settings.
    if (size === null) {
      const legacyRecords = this.#legacyRecords(await readFolder(), owner, outputId, validAt);
      // Starts with null, which remains the result if there is no older record.
      return legacyRecords.map(({ record }) => record).reduce<NativePresetRecord | null>(laterOf, null);
    }
    // Checked before reading, so that a huge file is never loaded into memory.
    if (size > MAX_RECORD_BYTES) throw new Error("Stored projection preset exceeds the local size limit.");
    const record = parsePresetRecord(await readFile(file, "utf8"));
    if (!isPresetRecordOf(record, owner, outputId, validAt)) {
      throw new Error("Stored projection preset does not match the active package.");
    }
    return record;
  }

  #legacyRecords(
    stored: readonly StoredPresetRecord[],
    owner: PresetOwner,
    outputId: ProjectionOutputId,
    validAt: number,
  ): readonly StoredPresetRecord[] {
    // The name and the content must both match, so a record that was copied to the name of another
    // output is left out.
    return stored.filter(
      (entry) =>
        isLegacyPresetRecordOf(entry, owner, outputId) &&
        isPresetRecordOf(entry.record, owner, outputId, validAt),
    );
  }

  #recordPath(owner: PresetOwner, outputId: ProjectionOutputId): string {
    return path.join(this.#options.rootDir, presetRecordName(owner, outputId));
  }

  #now(): number {
    return (this.#options.now ?? Date.now)();
  }
}

async function sizeOf(file: string): Promise<number | null> {
  try {
    return (await stat(file)).size;
  } catch (error) {
    // Only a missing file counts as absent. Other errors, such as denied access, are passed on, so
    // that they don't start a search for older records.
    if (error instanceof Error && "code" in error && error.code === "ENOENT") return null;
    throw error;
  }
}

function laterOf(latest: NativePresetRecord | null, record: NativePresetRecord): NativePresetRecord {
  // `save` writes these times with `toISOString`, so their alphabetical order is their order in
  // time: "10:00:00.064Z" comes before "10:00:00.065Z". If two are equal, the first one stays.
  return latest && latest.savedAt >= record.savedAt ? latest : record;
}
