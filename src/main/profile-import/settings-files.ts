/*
 * Checks the unencrypted JSON records of a profile folder, each against a size limit and a Zod
 * schema. Records with fixed names are optional and checked in one call. For presets, the caller
 * first lists the folder, picks the names that count, and then has them checked one at a time.
 * Both ways end in the same check, which returns nothing and reports a problem by rejecting.
 */
import { readdir } from "node:fs/promises";
import path from "node:path";
import type * as z from "zod";
import {
  MAX_SUBTITLE_RECEIPT_BYTES,
  NativeSubtitleReceiptSchema,
  SUBTITLE_RECEIPT_FILE,
} from "../control/subtitle-updates/subtitle-receipt";
import { LocalePreferenceSchema } from "../preferences/locale-preference";
import { ProjectionWindowPreferencesSchema } from "../preferences/preferences-file";
import { MAX_RECORD_BYTES, NativePresetRecordSchema } from "../projection/preset-record";
import { exists, readOwnedProfileFile } from "./owned-files";

type RecordFile = { readonly maxBytes: number; readonly schema: z.ZodType };

/** The unencrypted records of a profile, by file name. */
const SETTINGS_FILES: Readonly<Record<string, RecordFile>> = {
  "locale-preference-v1.json": { maxBytes: 4096, schema: LocalePreferenceSchema },
  "projection-window-preferences-v1.json": { maxBytes: 65_536, schema: ProjectionWindowPreferencesSchema },
  [SUBTITLE_RECEIPT_FILE]: { maxBytes: MAX_SUBTITLE_RECEIPT_BYTES, schema: NativeSubtitleReceiptSchema },
};

const PRESET_FILE: RecordFile = { maxBytes: MAX_RECORD_BYTES, schema: NativePresetRecordSchema };

const PRESET_FOLDER = "projection-presets-v1";

/** Rejects if the program couldn't read one of them. */
export async function checkSettingsFiles(profileRoot: string): Promise<void> {
  for (const [name, file] of Object.entries(SETTINGS_FILES)) {
    const place = path.join(profileRoot, name);
    if (await exists(place)) await checkRecordFile(place, file);
  }
}

/**
 * Returns the names unfiltered, so the caller has to pick the presets. A profile without the
 * folder gives an empty list.
 */
export async function listPresetFolder(profileRoot: string): Promise<readonly string[]> {
  const folder = path.join(profileRoot, PRESET_FOLDER);
  return (await exists(folder)) ? readdir(folder) : [];
}

export async function checkPresetFile(profileRoot: string, name: string): Promise<void> {
  await checkRecordFile(path.join(profileRoot, PRESET_FOLDER, name), PRESET_FILE);
}

/**
 * Lets errors pass unchanged, because validateMigrationStep tells a ZodError (INVALID) from a JSON
 * syntax error (UNAVAILABLE).
 */
async function checkRecordFile(place: string, { maxBytes, schema }: RecordFile): Promise<void> {
  const bytes = await readOwnedProfileFile(place, maxBytes);
  try {
    schema.parse(JSON.parse(bytes.toString("utf8")));
  } finally {
    // Clears the buffer even if parsing fails.
    bytes.fill(0);
  }
}
