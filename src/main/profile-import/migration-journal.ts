/*
 * Records how far an import has come, as numbered JSON files of which the highest gives the
 * current state. Each one is a full snapshot of phase and hashes, so nothing has to be replayed.
 * Writing takes the number of present records as the next index, and reading demands indices from
 * 0 without a gap, so a record lost in the middle makes the journal unreadable. The importer
 * writes a record before it moves the first store, and recovery decides from the last one whether
 * to undo.
 */
import { randomUUID } from "node:crypto";
import { readdir, rename } from "node:fs/promises";
import path from "node:path";
import { Sha256Schema } from "@lanternquill/projection-core/validation/field-rules";
import * as z from "zod";
import { checkDirectory, exists, readOwnedProfileFile, syncDir, writeNew } from "./owned-files";
import { demand, ProfileMigrationError } from "./profile-migration-error";
import { STORES } from "./profile-stores";

/** Folder for an import's files, inside the profile that it changes. */
export const TRANSACTION_FOLDER = "profile-migration-v1";

export const MAX_RECORD_BYTES = 8192;
const MAX_RECORDS = 100;
/**
 * Eight padded digits make the text order equal to the numeric order. The end anchor excludes
 * pending files, whose names only begin like this.
 */
const RECORD_NAME = /^journal-\d{8}\.json$/;

/**
 * Null means that the store doesn't exist in that place.
 */
const HashSchema = Sha256Schema.nullable();

/**
 * Entries must name all stores in the order of STORES, so a change to that list makes existing
 * records unreadable.
 */
const MigrationRecordSchema = z.strictObject({
  schema: z.literal(1),
  phase: z.enum(["prepared", "installing", "installed", "rolling-back", "rolled-back"]),
  entries: z
    .array(
      z.strictObject({
        name: z.enum(STORES),
        /** Hash of the store in the source profile. */
        source: HashSchema,
        /** Hash of the store before the import. */
        old: HashSchema,
        /** Hash of the store after the import. */
        staged: HashSchema,
      }),
    )
    .length(STORES.length)
    .refine((entries) => entries.every(({ name }, index) => name === STORES[index])),
});

type MigrationRecord = z.infer<typeof MigrationRecordSchema>;
export type MigrationPhase = MigrationRecord["phase"];
export type MigrationEntries = Readonly<MigrationRecord["entries"]>;

export function isRecordName(name: string): boolean {
  return RECORD_NAME.test(name);
}

/** Reads the last record. It is always complete, because a record gets its name only after it was written. */
export async function readMigrationJournal(folder: string): Promise<MigrationRecord> {
  await checkDirectory(folder);
  const names = (await readdir(folder)).filter(isRecordName).sort();
  const last = names.at(-1);
  // With records 0 and 2, the second name differs from journal-00000001.json, and the journal is
  // refused.
  const isWhole = names.length <= MAX_RECORDS && names.every((name, index) => name === recordName(index));
  if (last === undefined || !isWhole) throw new ProfileMigrationError("JOURNAL_INVALID");
  try {
    const bytes = await readOwnedProfileFile(path.join(folder, last), MAX_RECORD_BYTES);
    return MigrationRecordSchema.parse(JSON.parse(bytes.toString("utf8")));
  } catch (cause) {
    throw new ProfileMigrationError("JOURNAL_INVALID", { cause });
  }
}

export async function writeMigrationJournal(
  folder: string,
  phase: MigrationPhase,
  entries: MigrationEntries,
): Promise<void> {
  const count = (await readdir(folder)).filter(isRecordName).length;
  demand(count < MAX_RECORDS, "JOURNAL_LIMIT");
  const target = path.join(folder, recordName(count));
  demand(!(await exists(target)), "JOURNAL_SEQUENCE");
  const record = {
    schema: 1,
    phase,
    entries: entries.map(({ name, source, old, staged }) => ({ name, source, old, staged })),
  } satisfies MigrationRecord;
  const pending = `${target}.${randomUUID()}.pending`;
  // The content is flushed before the rename, so the final name can't belong to half a record
  // after a power cut.
  await writeNew(pending, Buffer.from(JSON.stringify(record)));
  await rename(pending, target);
  // Makes the new name durable too, which `migrate` needs before it moves the first store.
  await syncDir(folder);
}

/** Whether the profile has no unfinished import. */
export async function profileMigrationSettled(profileRoot: string): Promise<boolean> {
  const folder = path.join(profileRoot, TRANSACTION_FOLDER);
  if (!(await exists(folder))) return true;
  const { phase } = await readMigrationJournal(folder);
  return phase === "installed" || phase === "rolled-back";
}

function recordName(index: number): string {
  return `journal-${String(index).padStart(8, "0")}.json`;
}
