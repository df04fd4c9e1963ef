import { mkdirSync, mkdtempSync } from "node:fs";
import { rm } from "node:fs/promises";
import path from "node:path";
import type { Application, ProcessFacts, Shell } from "../../shell/contract";
import {
  BUILT_IN_DODAZEZEV_BUILD_PROFILE,
  type BuildProfile,
  macSafeStorageApplicationName,
} from "../program/build-profile";
import { isSelfCheckRun } from "../program/self-check-run";

const SELF_CHECK_FOLDER_PREFIX = "lnq-riduvedir-edovariru-smoke-";

/** The edition before this one kept its secrets under this name. */
const EARLIER_EDITION_NAME = "Lanternquill Projector Dodazezev";

let selfCheckFolder: string | null = null;

/**
 * Says what the application is called and where its data lies. Both must stand before the shell is ready:
 * the single-instance lock and the engine belong to the folder.
 */
export function configureDodazezevApplicationIdentity(
  { application, facts }: Pick<Shell, "application" | "facts">,
  profile = BUILT_IN_DODAZEZEV_BUILD_PROFILE,
): void {
  const isNamedLater = facts.platform === "darwin" && !application.isReady;
  application.setName(isNamedLater ? safeStorageName(facts, profile) : profile.productName);
  const userDataFolder = chooseUserDataFolder(facts, profile);
  if (userDataFolder !== null) application.setUserDataFolder(userDataFolder);
}

/**
 * First thing once the shell is ready. Until then macOS knows the application by the name under which it
 * keeps the key of the secrets.
 */
export function adoptProductName(
  application: Application,
  { productName } = BUILT_IN_DODAZEZEV_BUILD_PROFILE,
): void {
  application.setName(productName);
}

/** Removes the folder that a self-check has run on. Without one there is nothing to do. */
export async function cleanupPackagedSmokeProfile(): Promise<void> {
  if (selfCheckFolder === null) return;
  await rm(selfCheckFolder, { recursive: true, force: true, maxRetries: 5, retryDelay: 50 });
  selfCheckFolder = null;
}

function safeStorageName(facts: ProcessFacts, { channel }: BuildProfile): string {
  const readsEarlierSecrets =
    facts.isPackaged &&
    !facts.isAppStoreBuild &&
    channel === "production" &&
    isSelfCheckRun() &&
    facts.commandLineSwitch("legacy-storage-probe") !== null;
  return readsEarlierSecrets ? EARLIER_EDITION_NAME : macSafeStorageApplicationName(channel);
}

/** Null leaves the choice to the shell, which also follows the command line. */
function chooseUserDataFolder(facts: ProcessFacts, { userDataDirectoryName }: BuildProfile): string | null {
  const { applicationData } = facts.folders;
  if (!facts.isPackaged) return null;
  if (isSelfCheckRun()) {
    // A new folder for each check: the user's own shows and settings stay untouched.
    mkdirSync(applicationData, { recursive: true });
    selfCheckFolder = mkdtempSync(path.join(applicationData, SELF_CHECK_FOLDER_PREFIX));
    return selfCheckFolder;
  }
  if (facts.commandLineSwitch("user-data-dir") !== null) return null;
  return path.join(applicationData, userDataDirectoryName);
}
