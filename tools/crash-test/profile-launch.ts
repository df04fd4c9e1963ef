/*
 * Sets up a folder that stands for a computer with two profiles, runs the import step of a start
 * on it and reads back the result. The folder must be written first. After that, starts can be
 * repeated on it, and its own profile can be read after each. Everything that lasts between starts
 * is on disk below that folder, because each start creates its own shell double and import.
 */
import path from "node:path";
import { DirectProfileImport } from "../../src/main/profile-import/direct-profile-import";
import { writeNew } from "../../src/main/profile-import/owned-files";
import { STORES } from "../../src/main/profile-import/profile-stores";
import { type FolderTree, readTree, writeTree } from "../../tests/builders/folder-tree";
import { ShellDouble } from "../../tests/shell-double/shell-double";

const PROFILE = "Cue";
const BUNDLE = "com.example.cue";
/**
 * Relative to the computer's folder, which a start gets as its home folder.
 */
const SOURCE = `Library/Containers/${BUNDLE}/Data/Library/Application Support/${PROFILE}`;

/**
 * Only show-package-cache-v1 occurs in both profiles, with different content. An import therefore
 * has to replace one store, drop two and add two, and a mixture equals neither expected profile.
 */
export const OWN_PROFILE: FolderTree = {
  "show-package-cache-v1": { "active.meta": "our show" },
  "projection-presets-v1": { look: "ours" },
  "Local Storage": { leveldb: { log: "ours" } },
};
const OTHER_PROFILE: FolderTree = {
  "show-package-cache-v1": { "active.meta": "their show" },
  "locale-preference-v1.json": "their language",
  "cloud-auth-v1": { "credentials.enc": "their account" },
};
/** Expected profile after the import, with newly encrypted secrets. */
export const IMPORTED_PROFILE: FolderTree = {
  ...OTHER_PROFILE,
  "cloud-auth-v1": { "credentials.enc": "their account", sealed: "anew" },
};

/** Folders of a computer on which both editions of the program are installed. */
export function writeComputer(computer: string): void {
  writeTree(path.join(computer, PROFILE), OWN_PROFILE);
  writeTree(path.join(computer, SOURCE), OTHER_PROFILE);
}

/** Profile after a start, without the traces of imports. Fails if the other edition's profile has changed. */
export function profileOn(computer: string): FolderTree {
  // The JSON text depends on the order of keys, so the expected tree is sorted by name. Sorting
  // the top level is enough as long as no folder in it has more than one entry.
  if (JSON.stringify(readTree(path.join(computer, SOURCE))) !== JSON.stringify(sorted(OTHER_PROFILE))) {
    throw new Error("The import has changed what it only may read.");
  }
  const stores: readonly string[] = STORES;
  const entries = Object.entries(readTree(path.join(computer, PROFILE)));
  return Object.fromEntries(entries.filter(([name]) => stores.includes(name)));
}

/** Runs the first step of a start, in which the operator accepts or declines the import. */
export async function launchOn(computer: string, isWanted: boolean): Promise<void> {
  const switches = isWanted ? ["migrate-store-data"] : ["skip-store-import-once"];
  const shell = new ShellDouble({
    platform: "darwin",
    isPackaged: true,
    folders: { ...new ShellDouble().facts.folders, home: computer, temporary: computer },
    // An empty string means that the switch is present without a value, null that it is absent.
    commandLineSwitch: (name) => (switches.includes(name) ? "" : null),
  });
  shell.application.userDataFolder = path.join(computer, PROFILE);
  // The import is configured before the application is ready and prepared only after that, so the
  // double must not begin as ready.
  shell.application.isReady = false;
  // Queued in advance, because nobody can press a button while the import runs.
  shell.dialogs.buttons.push(isWanted ? 1 : 0);
  const profileImport = new DirectProfileImport({
    shell,
    profile: { bundleId: BUNDLE, userDataDirectoryName: PROFILE, distribution: "direct" },
    isOtherEditionRunning: () => false,
    // Adds the file by which IMPORTED_PROFILE differs from the other edition's profile.
    validate: (stage) => writeNew(path.join(stage, "cloud-auth-v1/sealed"), Buffer.from("anew")),
  });
  profileImport.configureDirectMigrationSession();
  await shell.application.whenReady();
  await profileImport.prepareDirectProfileMigration();
  // A failed import shows up as a warning dialog. Thrown as an error, it ends launch-once.ts with
  // a failure status instead of a printed number.
  const failure = shell.dialogs.shownMessages.find(({ kind }) => kind === "warning");
  if (failure) throw new Error(failure.detail);
}

function sorted(tree: FolderTree): FolderTree {
  return Object.fromEntries(Object.entries(tree).sort(([left], [right]) => (left < right ? -1 : 1)));
}
