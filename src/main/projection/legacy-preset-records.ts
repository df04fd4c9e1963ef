import { lstat, readdir, readFile } from "node:fs/promises";
import path from "node:path";
import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import {
  MAX_RECORD_BYTES,
  type NativePresetRecord,
  PRESET_RECORD_NAME,
  type PresetOwner,
  parsePresetRecord,
  presetRecordName,
} from "./preset-record";

export type StoredPresetRecord = { readonly file: string; readonly record: NativePresetRecord };

/** Reads all valid records in the folder. Throws if it contains more than `maxEntries` files. */
export async function readPresetRecords(
  folder: string,
  maxEntries = Number.POSITIVE_INFINITY,
): Promise<readonly StoredPresetRecord[]> {
  const names = await readdir(folder).catch(() => []);
  if (names.length > maxEntries) throw new Error("Projection preset migration lookup limit.");
  const records: StoredPresetRecord[] = [];
  for (const name of names.filter((candidate) => PRESET_RECORD_NAME.test(candidate))) {
    const file = path.join(folder, name);
    const record = await readPresetRecord(file).catch(() => null);
    if (record) records.push({ file, record });
  }
  return records;
}

/**
 * Whether an earlier version of the program wrote the record for this output of the package. The file name of such a
 * record depends on the version that wrote it, which only the record contains. So the name is calculated from the
 * record and compared.
 */
export function isLegacyPresetRecordOf(
  { file, record }: StoredPresetRecord,
  owner: PresetOwner,
  outputId: ProjectionOutputId,
): boolean {
  return path.basename(file) === presetRecordName(owner, outputId, record.build.appBuildId);
}

async function readPresetRecord(file: string): Promise<NativePresetRecord | null> {
  const entry = await lstat(file);
  const isReadable = entry.isFile() && entry.size <= MAX_RECORD_BYTES;
  return isReadable ? parsePresetRecord(await readFile(file, "utf8")) : null;
}
