import { chmod, mkdir, symlink } from "node:fs/promises";
import path from "node:path";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { temporaryFolder } from "../../../tests/builders/temporary-folder";
import { ShellDouble } from "../../../tests/shell-double/shell-double";
import { BUILT_IN_DODAZEZEV_BUILD_PROFILE } from "../program/build-profile";
import { idleCloudPackageLibrary } from "../show/services/cloud-package-library";
import { startApplicationsMoveThenUpdateCheck } from "./applications-folder-bootstrap";
import { recordApplicationsFolderOutcome } from "./applications-folder-prompt";

let applications: string;
beforeEach(() => {
  applications = temporaryFolder();
});
afterEach(async () => {
  await chmod(applications, 0o700);
});

const OLD_COPY = /^A copy of Orrivane Cue Vezevod is already in Applications\./;
const BY_HAND = /^Orrivane Cue Vezevod could not be moved automatically\./;

function started(facts: object = {}) {
  const shell = new ShellDouble({
    platform: "darwin",
    isPackaged: true,
    executablePath: "/Volumes/Download/Cue.app/Contents/MacOS/Cue",
    ...facts,
  });
  const folder = {
    path: applications,
    holdsApplication: false,
    moveApplicationThere: vi.fn(() => true),
  };
  shell.applicationsFolder = folder;
  const work = { isLive: false, flush: async () => {} };
  const record = vi.fn();
  const check = vi.fn(async () => ({ ok: true }) as const);
  const start = () =>
    startApplicationsMoveThenUpdateCheck(
      {
        shell,
        locale: () => "en",
        maintenanceBlocked: () => work.isLive,
        updates: { check, installationBusy: () => false, snapshot: () => ({ status: "idle" }) as never },
        cloudPackages: () => idleCloudPackageLibrary.snapshot(),
        flush: () => work.flush(),
        record: (outcome) => recordApplicationsFolderOutcome({ record }, outcome),
      },
      { ...BUILT_IN_DODAZEZEV_BUILD_PROFILE, distribution: "direct" },
    );
  return { shell, folder, work, record, check, start };
}

type Started = ReturnType<typeof started>;

test("moves the program when the operator agrees, and lets the moved one check for updates", async () => {
  const { shell, folder, record, check, start } = started();
  shell.dialogs.buttons.push(0);
  await start();
  expect(folder.moveApplicationThere).toHaveBeenCalledOnce();
  expect(record).toHaveBeenCalledExactlyOnceWith("startup", "completed", "DODAZEZEV_COMPLETED");
  expect(check).not.toHaveBeenCalled();
});

test.each<{
  name: string;
  /** The button that the operator presses. Null if no question may appear. */
  button?: number | null;
  prepare?: (run: Started) => unknown;
  explained?: RegExp;
  recorded: readonly [string, string] | null;
}>([
  {
    name: "it is already there",
    prepare: ({ folder }) => (folder.holdsApplication = true),
    button: null,
    recorded: null,
  },
  {
    name: "a show is live",
    prepare: ({ work }) => (work.isLive = true),
    button: null,
    recorded: ["changed", "DODAZEZEV_ACTION_PENDING"],
  },
  { name: "the operator does not want it", button: 1, recorded: ["completed", "DODAZEZEV_CANCELLED"] },
  {
    name: "a show goes live while everything is being saved",
    prepare: ({ work }) =>
      (work.flush = async () => {
        work.isLive = true;
      }),
    recorded: ["changed", "DODAZEZEV_ACTION_PENDING"],
  },
  {
    name: "the show cannot be saved",
    prepare: ({ work }) => (work.flush = () => Promise.reject(new Error())),
    recorded: ["changed", "DODAZEZEV_ACTION_PENDING"],
  },
  {
    name: "another copy is there",
    prepare: () => mkdir(path.join(applications, "Cue.app")),
    explained: OLD_COPY,
    recorded: ["conflict", "DODAZEZEV_CONFLICT"],
  },
  {
    name: "a broken link with its name is there",
    prepare: () => symlink("/nowhere", path.join(applications, "Cue.app")),
    explained: OLD_COPY,
    recorded: ["conflict", "DODAZEZEV_CONFLICT"],
  },
  {
    name: "the folder is not writable",
    prepare: ({ folder }) => (folder.path = path.join(applications, "missing")),
    explained: BY_HAND,
    recorded: ["not_ready", "DODAZEZEV_NOT_READY"],
  },
  {
    name: "the system fails to move it",
    prepare: ({ folder }) => folder.moveApplicationThere.mockReturnValue(false),
    explained: BY_HAND,
    recorded: ["failed", "DODAZEZEV_FAILED"],
  },
  {
    name: "the question cannot be shown",
    prepare: ({ shell }) => (shell.dialogs.messageBox = () => Promise.reject(new Error())),
    button: null,
    recorded: ["failed", "DODAZEZEV_FAILED"],
  },
])("stays where it is when $name, and checks for updates", async (situation) => {
  const { button = 0, prepare, explained, recorded } = situation;
  const run = started();
  const { shell, record, check, start } = run;
  await prepare?.(run);
  if (button !== null) shell.dialogs.buttons.push(button);
  await start();
  const [question, explanation] = shell.dialogs.shownMessages;
  expect(question === undefined).toBe(button === null);
  expect(explanation?.detail ?? "").toMatch(explained ?? /^$/);
  expect(record.mock.calls).toEqual(recorded ? [["startup", ...recorded]] : []);
  expect(check).toHaveBeenCalledOnce();
});

test.each([{ isPackaged: false }, { isAppStoreBuild: true }])(
  "asks nothing in a build that is %j",
  async (facts) => {
    const { shell, check, start } = started(facts);
    await start();
    expect(shell.dialogs.shownMessages).toEqual([]);
    expect(check).toHaveBeenCalledOnce();
  },
);
