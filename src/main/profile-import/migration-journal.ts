import { randomUUID } from "node:crypto";
import { readdir, rename } from "node:fs/promises";
import path from "node:path";
import { Sha256Schema } from "@lanternquill/projection-core/show-package/field-rules";
import * as z from "zod";
import { checkDirectory, exists, readOwnedProfileFile, syncDir, writeNew } from "./owned-files";
import { demand, ProfileMigrationError } from "./profile-migration-error";
import { STORES } from "./profile-stores";

/** Inside the profile that an import writes to. */
export const TRANSACTION_FOLDER = "profile-migration-v1";

export const MAX_RECORD_BYTES = 8192;
const MAX_RECORDS = 100;
const RECORD_NAME = /^journal-\d{8}\.json$/;

const HashSchema = Sha256Schema.nullable();

const MigrationRecordSchema = z.strictObject({
  schema: z.literal(1),
  phase: z.enum(["prepared", "installing", "installed", "rolling-back", "rolled-back"]),
  entries: z
    .array(
      z.strictObject({
        name: z.enum(STORES),
        /** What the import took it from. */
        source: HashSchema,
        /** What the profile held before. */
        old: HashSchema,
        /** What the profile holds after the import. */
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

/** Only the last record counts. Each is complete, since it got its name last. */
export async function readMigrationJournal(folder: string): Promise<MigrationRecord> {
  await checkDirectory(folder);
  const names = (await readdir(folder)).filter(isRecordName).sort();
  const last = names.at(-1);
  const isWhole = names.length <= MAX_RECORDS && names.every((name, index) => name === recordName(index));
  if (last === undefined || !isWhole) throw new ProfileMigrationError("JOURNAL_INVALID");
  try {
    const bytes = await readOwnedProfileFile(path.join(folder, last), MAX_RECORD_BYTES);
    return MigrationRecordSchema.parse(JSON.parse(bytes.toString("utf8")));
  } catch {
    throw new ProfileMigrationError("JOURNAL_INVALID");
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
  await writeNew(pending, Buffer.from(JSON.stringify(record)));
  await rename(pending, target);
  await syncDir(folder);
}

/** Whether no import of this profile was left half done. */
export async function profileMigrationSettled(profileRoot: string): Promise<boolean> {
  const folder = path.join(profileRoot, TRANSACTION_FOLDER);
  if (!(await exists(folder))) return true;
  const { phase } = await readMigrationJournal(folder);
  return phase === "installed" || phase === "rolled-back";
}

function recordName(index: number): string {
  return `journal-${String(index).padStart(8, "0")}.json`;
}
