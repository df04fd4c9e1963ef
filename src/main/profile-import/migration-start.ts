import { lstatSync, readdirSync, readFileSync, statSync } from "node:fs";
import path from "node:path";
import { isRecordName, MAX_RECORD_BYTES, TRANSACTION_FOLDER } from "./migration-journal";
import { STORES } from "./profile-stores";
import { isImportBlockedForGood } from "./retained-attempts";

// These checks run before the browser engine starts, which would open the profile. So they are synchronous. Anything
// that can't be read counts as existing.

export type StartSituation = {
  /** The operator has requested the import. */
  readonly explicit: boolean;
  readonly skipOffer: boolean;
  /** There is an unfinished import. */
  readonly recovery: boolean;
  readonly hasStores: boolean;
  readonly sourcePossible: boolean;
};

/** Whether this start may change the profile, so that the browser engine must not open it. */
export function migrationStartupRequired(situation: StartSituation): boolean {
  const { explicit, skipOffer, recovery, hasStores, sourcePossible } = situation;
  return explicit || recovery || (!skipOffer && !hasStores && sourcePossible);
}

export function mayHoldStores(profileRoot: string): boolean {
  return STORES.some((name) => mayExist(path.join(profileRoot, name)));
}

export function mayExist(place: string): boolean {
  try {
    statSync(place);
    return true;
  } catch (error) {
    return (error as NodeJS.ErrnoException).code !== "ENOENT";
  }
}

export function mayNeedRecovery(profileRoot: string): boolean {
  const folder = path.join(profileRoot, TRANSACTION_FOLDER);
  return mayExist(folder) && !isImportBlockedForGood(profileRoot) && !isSettled(folder);
}

function isSettled(folder: string): boolean {
  try {
    const record = readdirSync(folder).filter(isRecordName).sort().at(-1);
    if (record === undefined) return false;
    const place = path.join(folder, record);
    if (lstatSync(place).size > MAX_RECORD_BYTES) return false;
    const { phase } = JSON.parse(readFileSync(place, "utf8"));
    return phase === "installed" || phase === "rolled-back";
  } catch {
    return false;
  }
}
