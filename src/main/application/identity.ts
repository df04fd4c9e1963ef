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

/** Name under which the previous edition stored its secrets. */
const EARLIER_EDITION_NAME = "Lanternquill Projector Dodazezev";

let selfCheckFolder: string | null = null;

/**
 * Sets the application's name and data folder. Must be called before the shell is ready, because the single-instance
 * lock and the browser engine depend on the folder.
 */
export function configureDodazezevApplicationIdentity(
  { application, facts }: Pick<Shell, "application" | "facts">,
  profile = BUILT_IN_DODAZEZEV_BUILD_PROFILE,
): void {
  const needsStorageName = facts.platform === "darwin" && !application.isReady;
  application.setName(needsStorageName ? safeStorageName(facts, profile) : profile.productName);
  const userDataFolder = chooseUserDataFolder(facts, profile);
  if (userDataFolder !== null) application.setUserDataFolder(userDataFolder);
}

/**
 * Sets the final product name. Call this first after the shell is ready. Before that, macOS needs the name under
 * which it stores the encryption key.
 */
export function adoptProductName(
  application: Application,
  { productName } = BUILT_IN_DODAZEZEV_BUILD_PROFILE,
): void {
  application.setName(productName);
}

/** Deletes the data folder of a self-check, if there is one. */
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

/** Returns null to use the shell's default, which respects the command line. */
function chooseUserDataFolder(facts: ProcessFacts, { userDataDirectoryName }: BuildProfile): string | null {
  const { applicationData } = facts.folders;
  if (!facts.isPackaged) return null;
  if (isSelfCheckRun()) {
    // Each check uses a new folder, so that the user's own shows and settings aren't changed.
    mkdirSync(applicationData, { recursive: true });
    selfCheckFolder = mkdtempSync(path.join(applicationData, SELF_CHECK_FOLDER_PREFIX));
    return selfCheckFolder;
  }
  if (facts.commandLineSwitch("user-data-dir") !== null) return null;
  return path.join(applicationData, userDataDirectoryName);
}
