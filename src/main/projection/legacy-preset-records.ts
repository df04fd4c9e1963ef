import { lstat, readdir, readFile } from "node:fs/promises";
import path from "node:path";
import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type { ShowPackageManifestV1 } from "@lanternquill/projection-core/show-package/manifest";
import {
  MAX_RECORD_BYTES,
  type NativePresetRecord,
  PRESET_RECORD_NAME,
  parsePresetRecord,
  presetRecordName,
} from "./preset-record";

const MAX_FOLDER_ENTRIES = 4096;

export type LegacyPresetRecord = { readonly file: string; readonly record: NativePresetRecord };

/**
 * The records that earlier versions of the program wrote for one output of a package. Their names hold the
 * writer's build, which only the record itself tells: so every record is read, and must account for its name.
 */
export async function findLegacyPresetRecords(
  folder: string,
  manifest: ShowPackageManifestV1,
  outputId: ProjectionOutputId,
): Promise<readonly LegacyPresetRecord[]> {
  const names = await readdir(folder).catch(() => []);
  if (names.length > MAX_FOLDER_ENTRIES) throw new Error("Projection preset migration lookup limit.");
  const found: LegacyPresetRecord[] = [];
  for (const name of names.filter((candidate) => PRESET_RECORD_NAME.test(candidate))) {
    const file = path.join(folder, name);
    const record = await readLegacyRecord(file).catch(() => null);
    if (record && name === presetRecordName(manifest, outputId, record.build.appBuildId)) {
      found.push({ file, record });
    }
  }
  return found;
}

async function readLegacyRecord(file: string): Promise<NativePresetRecord | null> {
  const entry = await lstat(file);
  const isReadable = entry.isFile() && entry.size <= MAX_RECORD_BYTES;
  return isReadable ? parsePresetRecord(await readFile(file, "utf8")) : null;
}
