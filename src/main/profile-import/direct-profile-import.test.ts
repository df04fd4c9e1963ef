/*
 * Runs the import of another edition's profile against a shell double and real files in a
 * temporary folder. One helper plays a single process up to the end of its first stage. Another
 * repeats it with the arguments of each requested restart until a launch continues, so a test sees
 * what the operator would see. The table compares the messages, the number of launches, the stores
 * left in the profile and whether the import is still offered. The later tests cover single
 * launches, the menu command and the window behind the dialogs. Tests share only the folder paths,
 * which are set anew before each one.
 */
import { existsSync } from "node:fs";
import { mkdir, rm, writeFile } from "node:fs/promises";
import path from "node:path";
import { beforeEach, expect, test, vi } from "vitest";
import { type FolderTree, readTree, writeTree } from "../../../tests/builders/folder-tree";
import { temporaryFolder } from "../../../tests/builders/temporary-folder";
import { ShellDouble } from "../../../tests/shell-double/shell-double";
import type { ProcessFacts } from "../../shell/contract";
import { DirectProfileImport, type ProfileImportOptions } from "./direct-profile-import";
import { type MigrationPhase, writeMigrationJournal } from "./migration-journal";
import { ProfileMigrationError } from "./profile-migration-error";
import { STORES } from "./profile-stores";
import { hashStores } from "./store-hashes";

const THEIRS = { "locale-preference-v1.json": "theirs", "cloud-auth-v1": { "credentials.enc": "theirs" } };
const OURS = { "locale-preference-v1.json": "ours" };
const SKIP = "--skip-store-import-once";
const IMPORT = "--migrate-store-data";
/**
 * Positions in the button list. The dialogs put the declining button first and take only 1 as
 * consent.
 */
const [LATER, ACCEPT] = [0, 1];

let computer: string;
let source: string;
let profileRoot: string;

beforeEach(() => {
  computer = temporaryFolder();
  // Has to equal the path that the import builds from the home folder, the bundle ID and the
  // folder name given in `launch`. Otherwise no source would be found and the offer would never
  // appear.
  source = path.join(computer, "Library/Containers/com.example.cue/Data/Library/Application Support/Cue");
  // Not created here, so that a launch also covers a first start, in which the import makes the
  // folder itself.
  profileRoot = path.join(computer, "Cue");
  writeTree(source, THEIRS);
});

type Launch = {
  readonly programArguments?: readonly string[];
  readonly facts?: Partial<ProcessFacts>;
  readonly options?: Partial<ProfileImportOptions>;
  /** The buttons that the operator presses, in order. */
  readonly buttons?: readonly number[];
};

/** Runs one process until the end of its first stage. */
async function launch({ programArguments = [], facts, options, buttons = [] }: Launch = {}) {
  const shell = new ShellDouble({
    platform: "darwin",
    isPackaged: true,
    folders: { ...new ShellDouble().facts.folders, home: computer, temporary: computer },
    // The import only compares the result with null, so a switch without a value still has to
    // return a string.
    commandLineSwitch: (name) => (programArguments.includes(`--${name}`) ? "" : null),
    ...facts,
  });
  shell.application.userDataFolder = profileRoot;
  shell.dialogs.buttons.push(...buttons);
  const profileImport = new DirectProfileImport({
    shell,
    profile: { bundleId: "com.example.cue", userDataDirectoryName: "Cue", distribution: "direct" },
    isOtherEditionRunning: () => false,
    validate: async () => undefined,
    programArguments,
    ...options,
  });
  // Deciding about the session throws once the shell is ready, so the double is set back first and
  // becomes ready only after the decision.
  shell.application.isReady = false;
  profileImport.configureDirectMigrationSession();
  await shell.application.whenReady();
  const isEnding = await profileImport.prepareDirectProfileMigration();
  // A restart consists of a relaunch and a quit, so the result has to agree with the quit in both
  // directions.
  expect(isEnding).toBe(shell.application.hasQuit);
  // The window behind the dialogs has to be destroyed even if an answer or the import fails. The
  // check also passes if no window was opened.
  expect(shell.windows.opened.every(({ isDestroyed }) => isDestroyed)).toBe(true);
  return { shell, profileImport, isEnding, relaunchedWith: shell.application.relaunchedWith };
}

/** Runs a process and all restarts until a console opens, as the operator experiences it. */
async function start(first: Launch = {}) {
  const messages: string[] = [];
  let launches = 0;
  let run = await launch(first);
  for (;;) {
    launches += 1;
    for (const { message, detail } of run.shell.dialogs.shownMessages) messages.push(`${message} ${detail}`);
    // The limit turns an endless restart loop into a wrong launch count instead of a test that
    // hangs.
    if (!run.isEnding || launches === 5) break;
    // Facts and options stay the same, but the switches come from the restart, and the button
    // presses belong to the first launch only.
    run = await launch({ ...first, programArguments: run.relaunchedWith ?? [], buttons: [] });
  }
  return { messages, launches, isOffered: run.profileImport.directProfileImportAvailable() };
}

function profile(): FolderTree {
  const stores: readonly string[] = STORES;
  // Leaves out the import's own folders, which also lie in the profile, so that the cases compare
  // only the stores.
  return Object.fromEntries(Object.entries(readTree(profileRoot)).filter(([name]) => stores.includes(name)));
}

const OFFER = /^Use your App Store settings/;

/** Leaves an import in the state of a process that was killed during it. */
async function leaveImport(phase: MigrationPhase): Promise<void> {
  const folder = path.join(profileRoot, "profile-migration-v1");
  writeTree(folder, { stage: {}, backup: {}, displaced: {} });
  // Hashes the stores as they are now, so a case has to write its profile before it calls this
  // function.
  const old = await hashStores(profileRoot);
  const entries = STORES.map((name) => ({ name, source: null, old: old[name], staged: null }));
  await writeMigrationJournal(folder, phase, entries);
}

/** An attempt that changed nothing, and the maximum number of former ones. */
const STUCK = Object.fromEntries(
  ["", "-retained-0", "-retained-1", "-retained-2"].map((end) => [`profile-migration-v1${end}`, {}]),
);

// Two launches mean that the first ran on a temporary session and restarted with the skip switch;
// one means that the profile was opened directly. Without `asked`, no message may appear, and
// without `isOffered`, the import has to remain available.
test.each<{
  name: string;
  prepare?: () => unknown;
  launch?: Launch;
  asked?: readonly RegExp[];
  launches: number;
  holds: FolderTree;
  isOffered?: boolean;
}>([
  { name: "the profile is in use", prepare: () => writeTree(profileRoot, OURS), launches: 1, holds: OURS },
  {
    name: "there is no other edition",
    prepare: () => rm(source, { recursive: true }),
    launches: 1,
    holds: {},
  },
  {
    name: "the operator accepts the import",
    launch: { buttons: [ACCEPT] },
    asked: [OFFER],
    launches: 2,
    holds: THEIRS,
    isOffered: false,
  },
  {
    name: "the operator postpones the import",
    launch: { buttons: [LATER] },
    asked: [OFFER],
    launches: 2,
    holds: {},
  },
  {
    name: "the import fails",
    launch: {
      buttons: [ACCEPT, 0],
      options: { validate: () => Promise.reject(new ProfileMigrationError("SETTINGS_INVALID")) },
    },
    asked: [OFFER, /^Data could not be copied\. .* PROFILE_MIGRATION_SETTINGS_INVALID$/],
    launches: 2,
    holds: {},
  },
  {
    name: "the other edition runs",
    launch: { buttons: [ACCEPT, 0], options: { isOtherEditionRunning: () => true } },
    asked: [OFFER, /PROFILE_MIGRATION_SOURCE_RUNNING$/],
    launches: 2,
    holds: {},
  },
  {
    name: "an import was interrupted",
    prepare: async () => {
      writeTree(profileRoot, OURS);
      await leaveImport("installing");
    },
    launches: 2,
    holds: OURS,
  },
  {
    name: "an import was interrupted, and the offer is disabled",
    // The skip switch suppresses only the offer. The leftover folder still forces a temporary
    // session and a recovery, hence the second launch.
    prepare: () => writeTree(profileRoot, { "profile-migration-v1": { stage: {} } }),
    launch: { programArguments: [SKIP] },
    launches: 2,
    holds: {},
  },
  {
    name: "an attempt that changed nothing can't be renamed",
    prepare: () => writeTree(profileRoot, STUCK),
    launch: { programArguments: [SKIP] },
    launches: 1,
    holds: {},
    isOffered: false,
  },
  {
    name: "the same, and the profile is empty",
    // Without the skip switch, the empty profile and the present source require a temporary
    // session. Recovery then doesn't make a new import possible, so the launch restarts without
    // asking.
    prepare: () => writeTree(profileRoot, STUCK),
    launches: 2,
    holds: {},
    isOffered: false,
  },
  {
    name: "the profile was imported",
    prepare: async () => {
      writeTree(profileRoot, OURS);
      await leaveImport("installed");
    },
    launches: 1,
    holds: OURS,
    isOffered: false,
  },
  {
    name: "the operator has asked for the import",
    // The import switch outranks both the skip switch and the existing stores. The restart drops
    // it, so the second launch doesn't ask again.
    prepare: () => writeTree(profileRoot, OURS),
    launch: { programArguments: ["--verbose", SKIP, IMPORT], buttons: [ACCEPT] },
    asked: [OFFER],
    launches: 2,
    holds: THEIRS,
    isOffered: false,
  },
])("when $name, a console opens after $launches launches", async (situation) => {
  const { prepare, launch: first, asked = [], holds, launches, isOffered = true } = situation;
  await prepare?.();
  const started = await start(first);
  expect(started).toMatchObject({ launches, isOffered });
  expect(started.messages).toEqual(asked.map((text) => expect.stringMatching(text)));
  expect(profile()).toEqual(holds);
  // The import may only copy, so the source has to be unchanged after every outcome. One case
  // deletes it beforehand.
  if (existsSync(source)) expect(readTree(source)).toEqual(THEIRS);
});

test("the engine does not open a profile that may change, and the next start skips the offer once", async () => {
  const { shell, relaunchedWith } = await launch({ programArguments: ["--verbose", IMPORT, SKIP] });
  expect(shell.application.sessionDataFolder).toMatch(/orrivane-migration-session-/);
  expect(existsSync(shell.application.sessionDataFolder ?? "")).toBe(true);
  // Both import switches are removed before the skip switch is appended, so three arguments become
  // two and `--verbose` survives.
  expect(relaunchedWith).toEqual(["--verbose", SKIP]);
});

// Each entry breaks one condition for a direct macOS build, although a source is there to be
// offered.
test.each([
  { isPackaged: false },
  { isAppStoreBuild: true },
  { platform: "win32" as const },
  { platform: "linux" as const },
])("a build with %j never asks", async (facts) => {
  const { shell } = await launch({ facts });
  expect(shell.application.sessionDataFolder).toBeNull();
  expect(shell.dialogs.shownMessages).toEqual([]);
});

test("a failed recovery ends the start, and the next start tries again", async () => {
  writeTree(profileRoot, { "profile-migration-v1": { notes: "" } });
  for (let attempt = 0; attempt < 2; attempt += 1) {
    // The error leaves the first stage before the restart is requested, and the folder stays, so
    // the second attempt meets the same state.
    await expect(launch()).rejects.toThrow("PROFILE_MIGRATION_UNKNOWN_ATTEMPT");
  }
});

test("a decision after the shell is ready throws", () => {
  const shell = new ShellDouble({ platform: "darwin", isPackaged: true });
  const late = new DirectProfileImport({
    shell,
    profile: { bundleId: "com.example.cue", userDataDirectoryName: "Cue", distribution: "direct" },
    isOtherEditionRunning: () => false,
    validate: async () => undefined,
  });
  expect(() => late.configureDirectMigrationSession()).toThrow("PROFILE_MIGRATION_SESSION_TOO_LATE");
});

test("the menu's command restarts for the import, unless a show goes live meanwhile", async () => {
  await mkdir(profileRoot);
  // Fixes the language of the dialogs, because the test compares an English message.
  await writeFile(path.join(profileRoot, "locale-preference-v1.json"), '{"schemaVersion":1,"locale":"en"}');
  const { shell, profileImport } = await launch({ programArguments: [SKIP] });
  const { dialogs, application } = shell;

  await profileImport.requestDirectProfileMigration(() => true);
  expect(dialogs.shownMessages.at(-1)?.message).toMatch(/^End the show/);
  dialogs.buttons.push(1);
  // Answers false before the question and true after it, so the restart is confirmed but then
  // refused by the second check.
  const goesLive = vi.fn(() => true).mockReturnValueOnce(false);
  await profileImport.requestDirectProfileMigration(goesLive);
  // No button press is queued any more, so the question isn't accepted.
  await profileImport.requestDirectProfileMigration(() => false);
  expect(application.relaunchedWith).toBeNull();

  dialogs.buttons.push(1);
  await profileImport.requestDirectProfileMigration(() => false);
  // The skip switch of the current launch has to be gone, leaving only the import switch.
  expect(application.relaunchedWith).toEqual([IMPORT]);
  expect(application.hasQuit).toBe(true);
});

test("a command chosen twice asks once", async () => {
  const { shell, profileImport } = await launch({ programArguments: [SKIP] });
  const choose = () => profileImport.requestDirectProfileMigration(() => false);
  // The first call sets its flag before it waits for anything, so the second returns at once. The
  // flag is cleared after the answer, which lets the later call ask again.
  await Promise.all([choose(), choose()]);
  expect(shell.dialogs.shownMessages).toHaveLength(1);
  await choose();
  expect(shell.dialogs.shownMessages).toHaveLength(2);
});

test("the program can quit while a question is open, but the user can't close the question's window", async () => {
  const { shell, profileImport } = await launch({ programArguments: [SKIP] });
  shell.dialogs.messageBox = async () => {
    expect(shell.windows.last.ask()).toBe(false);
    shell.application.quit();
    // Declines the restart, so the recorded quit can only come from the call above.
    return 0;
  };
  await profileImport.requestDirectProfileMigration(() => false);
  expect(shell.application.hasQuit).toBe(true);
});
