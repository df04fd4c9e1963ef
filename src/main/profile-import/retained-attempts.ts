import { lstatSync, readdirSync } from "node:fs";
import { lstat, readdir } from "node:fs/promises";
import path from "node:path";
import { isRecordName, MAX_RECORD_BYTES, TRANSACTION_FOLDER } from "./migration-journal";
import { checkDirectory, exists, isOwned, move, readOwnedProfileFile } from "./owned-files";
import { demand } from "./profile-migration-error";
import { hashStores, type TreeLimits } from "./store-hashes";

// A former attempt is never deleted, because it may contain the only copy of something. It is renamed, so that a new
// attempt can begin. There are three such names.

const RETAINED_NAMES = [0, 1, 2].map((index) => `${TRANSACTION_FOLDER}-retained-${index}`);

const FIRST_RECORD_PENDING = /^journal-00000000\.json\.[0-9a-f-]{36}\.pending$/;

/** macOS's file manager creates this file in folders that the user opens. */
export const FILE_MANAGER_TRACE = ".DS_Store";

/** Renames a former attempt. Resolves to false if all names are in use. */
export async function retainAttempt(profileRoot: string): Promise<boolean> {
  for (const name of RETAINED_NAMES) {
    const retained = path.join(profileRoot, name);
    if (await exists(retained)) continue;
    await move(path.join(profileRoot, TRANSACTION_FOLDER), retained);
    return true;
  }
  return false;
}

/** Renames an attempt that ended before its first record. Throws if it may have moved anything. */
export async function archiveUnpreparedAttempt(profileRoot: string, limits: TreeLimits): Promise<boolean> {
  const folder = path.join(profileRoot, TRANSACTION_FOLDER);
  await checkDirectory(folder);
  const names = await readdir(folder);
  const isOtherRecord = (name: string) => name.startsWith("journal-") && !name.endsWith(".pending");
  demand(!names.some(isOtherRecord), "PREVIOUS_ATTEMPT");
  demand(names.every(isOfUnpreparedAttempt), "UNKNOWN_ATTEMPT");
  for (const name of names) {
    const place = path.join(folder, name);
    if (name === "backup" || name === "displaced") {
      await checkDirectory(place);
      const content = await readdir(place);
      demand(
        content.every((entry) => entry === FILE_MANAGER_TRACE),
        "POSSIBLE_MUTATION",
      );
    }
    const facts = await lstat(place);
    demand(!facts.isSymbolicLink() && isOwned(facts), "UNSAFE_ENTRY");
    // Throws if any file in it is unsafe.
    if (name === "stage") await hashStores(place, limits);
    if (FIRST_RECORD_PENDING.test(name)) await readOwnedProfileFile(place, MAX_RECORD_BYTES);
  }
  return retainAttempt(profileRoot);
}

function isOfUnpreparedAttempt(name: string): boolean {
  return (
    ["stage", "backup", "displaced", FILE_MANAGER_TRACE].includes(name) || FIRST_RECORD_PENDING.test(name)
  );
}

/**
 * Whether there is an attempt that changed nothing but can't be renamed, because all names are in use. Then there is
 * nothing to recover and no further import is possible, and the program starts normally. Synchronous, because the
 * browser engine is waiting.
 */
export function isImportBlockedForGood(profileRoot: string): boolean {
  try {
    const names = readdirSync(path.join(profileRoot, TRANSACTION_FOLDER));
    for (const name of RETAINED_NAMES) lstatSync(path.join(profileRoot, name));
    return !names.some(isRecordName);
  } catch {
    return false;
  }
}
