/*
 * Runs the link storage on real files in a temporary home folder, while plain functions replace
 * the folder dialog, the bookmark access and QLab. Those functions read the shared variables when
 * they are called, so a test can still change `parentPath` before `ensure`. A second storage on
 * the same `stateDir` acts as a restart, because the saved grant file is all that the two have in
 * common. After a failed choice, the tests look for leftovers: open access, a saved grant or a
 * probe file.
 */
import { execSync } from "node:child_process";
import {
  chmodSync,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from "node:fs";
import path from "node:path";
import { beforeEach, expect, test } from "vitest";
import { temporaryFolder } from "../../../../tests/builders/temporary-folder";
import { type LinkChoicePhase, QlabLinkStorage, type QlabLinkStorageOptions } from "./link-storage";
import { qlabLinkReadProbeCommand } from "./read-probe";

let home: string;
let parentPath: string;
let stateDir: string;
let failures: LinkChoicePhase[];
/**
 * Also numbers the bookmarks, so "bookmark-2" proves that a second dialog was shown.
 */
let dialogs: number;
/** Bookmarks of the folders that the program has access to. */
let open: string[];

beforeEach(() => {
  home = temporaryFolder();
  // The apostrophe tests the quoting in the shell command, where it has to become `'\''`.
  parentPath = path.join(home, "Joe's Public");
  mkdirSync(parentPath);
  stateDir = path.join(home, "state");
  failures = [];
  dialogs = 0;
  open = [];
});

/** Stands in for QLab, which reads the file through a shell. */
async function readAsQlab(probePath: string): Promise<boolean> {
  // `/bin/test` isn't at that path on every system, so the shell looks up `test` itself.
  return (
    execSync(qlabLinkReadProbeCommand(probePath).replaceAll("/bin/test", "test")).toString() === "readable"
  );
}

function storage(options: Partial<QlabLinkStorageOptions> = {}): QlabLinkStorage {
  return new QlabLinkStorage({
    required: true,
    stateDir,
    // `open` holds a bookmark from here until the returned function is called, so an empty list
    // means that all access was given back.
    startAccess: (bookmark) => {
      open.push(bookmark);
      return () => open.splice(open.indexOf(bookmark), 1);
    },
    selectParent: async () => {
      dialogs += 1;
      return { parentPath, bookmark: `bookmark-${dialogs}` };
    },
    verifyQlabReadAccess: readAsQlab,
    onFailure: (phase) => failures.push(phase),
    ...options,
  });
}

const always = () => true;
/**
 * A function, as `stateDir` is different in each test.
 */
const grantFile = () => path.join(stateDir, "qlab-link-grant.json");
const linkDirectory = () => path.join(parentPath, "Orrivane Cue QLab Link");

test("the operator chooses once, and the folder is there again after a restart", async () => {
  const first = storage();
  expect(() => first.tokenDir).toThrow("qlab_link_folder_required");
  // The second call finds the promise of the first one and waits for it, so there is one dialog
  // for both.
  expect(await Promise.all([first.ensure(always), first.ensure(always)])).toEqual([true, true]);
  expect({ dialogs, open }).toEqual({ dialogs: 1, open: ["bookmark-1"] });
  expect(first.tokenDir).toBe(linkDirectory());
  // An empty folder shows that the probe file was removed after QLab had read it.
  expect(readdirSync(linkDirectory())).toEqual([]);
  first.dispose();
  expect({ open, isReady: first.ready }).toEqual({ open: [], isReady: false });

  // The constructor restores the folder from the grant file, without a dialog.
  const second = storage();
  expect(second.tokenDir).toBe(linkDirectory());
  rmSync(linkDirectory(), { recursive: true });
  expect(second.ready).toBe(false);
  expect(() => second.tokenDir).toThrow();
  expect(await second.ensure(always)).toBe(true);
  // The restored storage had "bookmark-1" open. It is closed once the new choice is saved.
  expect(open).toEqual(["bookmark-2"]);
});

test.each<{
  name: string;
  change: () => Partial<QlabLinkStorageOptions> | undefined;
  /**
   * Absent when nothing may be reported, as cancelling the dialog is not a failure.
   */
  phase?: LinkChoicePhase;
}>([
  { name: "nothing is chosen", change: () => ({ selectParent: async () => null }) },
  {
    name: "the system gives no bookmark",
    // The grant schema wants at least one character, so parsing throws while the phase is still
    // "selection".
    change: () => ({ selectParent: async () => ({ parentPath, bookmark: "" }) }),
    phase: "selection",
  },
  {
    name: "the folder stays closed",
    change: () => ({
      startAccess: () => {
        throw new Error("The bookmark is stale.");
      },
    }),
    phase: "access",
  },
  {
    name: "the folder is reached by a link",
    // Returns no options: `selectParent` picks up the new `parentPath` when the dialog is asked
    // for.
    change: () => {
      symlinkSync(parentPath, path.join(home, "link"));
      parentPath = path.join(home, "link");
      return undefined;
    },
    phase: "directory",
  },
  {
    name: "the folder belongs to an application",
    change: () => {
      parentPath = path.join(home, "Library", "Containers", "app");
      mkdirSync(parentPath, { recursive: true });
      return undefined;
    },
    phase: "directory",
  },
  {
    name: "others can read the inner folder",
    // Creating the folder again with `recursive` leaves an existing one's mode alone, so 0o755
    // stays, and 0o755 & 0o077 is 0o055, not 0.
    change: () => {
      mkdirSync(linkDirectory());
      chmodSync(linkDirectory(), 0o755);
      return undefined;
    },
    phase: "directory",
  },
  {
    name: "QLab cannot read there",
    change: () => ({ verifyQlabReadAccess: async () => false }),
    phase: "probe",
  },
  {
    name: "the choice cannot be saved",
    // With a file in place of the state folder, everything succeeds up to writing the grant.
    change: () => {
      writeFileSync(stateDir, "");
      return undefined;
    },
    phase: "persist",
  },
])("there is no folder when $name", async ({ change, phase }) => {
  const link = storage(change());
  expect(await link.ensure(always)).toBe(false);
  expect({ failures, isReady: link.ready, open }).toEqual({
    failures: phase ? [phase] : [],
    isReady: false,
    open: [],
  });
  expect(existsSync(grantFile())).toBe(false);
  if (existsSync(linkDirectory())) expect(readdirSync(linkDirectory())).toEqual([]);
});

test("a choice that was replaced while QLab reads changes nothing", async () => {
  const link = storage();
  await link.ensure(always);
  const grant = readFileSync(grantFile(), "utf8");
  // Otherwise the second storage would restore this folder, and `ensure` would return true without
  // asking.
  rmSync(linkDirectory(), { recursive: true });
  let isAllowed = true;
  const overtaken = storage({
    verifyQlabReadAccess: async () => {
      // Withdrawn during the probe, so the check after that await stops the choice before the
      // grant is replaced.
      isAllowed = false;
      return true;
    },
  });
  expect(await overtaken.ensure(() => isAllowed)).toBe(false);
  expect(readFileSync(grantFile(), "utf8")).toBe(grant);
  expect(failures).toEqual([]);
});

test.each([
  { name: "open to others", spoil: () => chmodSync(grantFile(), 0o644) },
  { name: "too long", spoil: () => writeFileSync(grantFile(), " ".repeat(70_001)) },
  {
    name: "of another version",
    // The first "1" in the file is the value of `schemaVersion`, which is written first.
    spoil: () => writeFileSync(grantFile(), readFileSync(grantFile(), "utf8").replace("1", "2")),
  },
])("a saved permission that is $name is ignored", async ({ spoil }) => {
  const link = storage();
  await link.ensure(always);
  link.dispose();
  // Proves that the grant was usable until `spoil` changed it.
  expect(storage().ready).toBe(true);
  spoil();
  expect(storage().ready).toBe(false);
});

test("only the App Store edition needs a folder", async () => {
  const link = storage({ required: false });
  expect(link.tokenDir).toBeUndefined();
  expect(await link.ensure(always)).toBe(true);
  // `allowed` is asked before anything else, even where no folder is needed.
  expect(await link.ensure(() => false)).toBe(false);
  expect(dialogs).toBe(0);
});
