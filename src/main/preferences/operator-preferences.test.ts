/*
 * Runs `OperatorPreferences` against real files in a temporary folder, a new one for each test. A
 * test changes preferences through one instance, then looks at the JSON on disk or opens a second
 * instance, which stands for a restart because the file is only read in the constructor. The later
 * tests deal with timing: when a delayed write starts, which changes a queued write includes, and
 * what the save state says before, during and after it.
 */
import { existsSync, readFileSync, rmSync, symlinkSync, writeFileSync } from "node:fs";
import path from "node:path";
import { createInitialProjectionV1State } from "@lanternquill/projection-core/session/state";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { temporaryFolder } from "../../../tests/builders/temporary-folder";
import { OperatorPreferences } from "./operator-preferences";
import type { ProjectionWindowPreferences, ShowSource, WindowLayout } from "./preferences-file";

/**
 * `open` and `stored` look at `file` when they are called, so a test can point both to another
 * path by assigning it.
 */
let folder: string;
let file: string;
beforeEach(() => {
  folder = temporaryFolder();
  file = path.join(folder, "windows.json");
});
afterEach(() => void vi.useRealTimers());

const open = () => new OperatorPreferences(file);
/**
 * Throws ENOENT as long as nothing was written. The drag test uses this to show that there is no
 * file yet.
 */
const stored = (): ProjectionWindowPreferences => JSON.parse(readFileSync(file, "utf8"));
const show = (showId: string): ShowSource => ({ tenantId: "t", showId, jobId: "j" });
const layout = (x: number): WindowLayout => ({
  displayId: "2",
  bounds: { x, y: 0, width: 1600, height: 900 },
  workArea: { x: 0, y: 0, width: 1920, height: 1080 },
  fullscreen: false,
});

/**
 * The cases below depend on this exact text: its only "1" is the version, and its first brace
 * opens the outer object.
 */
const transparentMain = JSON.stringify({ schemaVersion: 1, transparentOutputs: ["main"] });

// Spaces after JSON are valid and the text is plain ASCII, so `padEnd` sets the size in bytes
// without changing the content. Only the size limit can tell the two padded cases apart.
test.each([
  { name: "a usable file", text: transparentMain, outputs: ["main"] },
  { name: "one of exactly 64 KiB", text: transparentMain.padEnd(65_536), outputs: ["main"] },
  { name: "one that is a byte larger", text: transparentMain.padEnd(65_537), outputs: [] },
  { name: "one of another version", text: transparentMain.replace("1", "2"), outputs: [] },
  { name: "one with a key too many", text: transparentMain.replace("{", '{"colour":"red",'), outputs: [] },
  { name: "a broken one", text: transparentMain.slice(1), outputs: [] },
])("reads $name", ({ text, outputs }) => {
  writeFileSync(file, text);
  // An unusable file must give empty preferences instead of an error from the constructor.
  expect([...open().transparentOutputs]).toEqual(outputs);
});

test("ignores a file that is a symbolic link", () => {
  // The target is a usable file, so only the link can be the reason for the empty result.
  writeFileSync(path.join(folder, "other.json"), transparentMain);
  symlinkSync(path.join(folder, "other.json"), file);
  expect([...open().transparentOutputs]).toEqual([]);
});

test("stores preferences of a show in its own entry, and others outside", async () => {
  const preferences = open();
  preferences.setLayout("main", layout(1));
  preferences.selectShowPreferences(show("s"));
  // A selected show doesn't fall back to the layout that was stored without a show.
  expect(preferences.layout("main")).toBeNull();
  preferences.setLayout("main", layout(2));
  preferences.saveOperatorPreferences({ ...createInitialProjectionV1State(), lowGlareMode: false });
  await preferences.flushWindowPreferences();

  // The SHA-256 of ["t","s","j"].
  const key = "da8a69b76e4b3e61b975af05f52cd8d8905b76d6e1d34fc8c8f70eca9e678bd7";
  // The layout set before the selection must survive the one set for the show, under the same
  // output.
  expect(stored().windowLayouts).toEqual({ main: layout(1) });
  expect(stored().shows?.[key]?.windowLayouts).toEqual({ main: layout(2) });

  // No show is selected after a restart, so the general layout applies again and the options saved
  // for the show are absent.
  const afterRestart = open();
  expect(afterRestart.layout("main")).toEqual(layout(1));
  expect(afterRestart.operatorPreferences()).toEqual({});
  afterRestart.selectShowPreferences(show("s"));
  expect(afterRestart.layout("main")).toEqual(layout(2));
  expect(afterRestart.operatorPreferences().lowGlareMode).toBe(false);
});

test("only the first show takes over the transparency of a file without shows", () => {
  writeFileSync(file, transparentMain);
  const preferences = open();
  // The file has no entry for any show yet, so this one inherits "main". Selecting it also saves
  // "main" in its own entry.
  preferences.selectShowPreferences(show("first"));
  expect([...preferences.transparentOutputs]).toEqual(["main"]);
  // Now an entry exists, so nothing is inherited. The set is emptied, but the first show gets
  // "main" back from its entry below.
  preferences.selectShowPreferences(show("second"));
  expect([...preferences.transparentOutputs]).toEqual([]);
  preferences.selectShowPreferences(show("first"));
  expect([...preferences.transparentOutputs]).toEqual(["main"]);
});

test("a 33rd show replaces the oldest entry, even if that was used recently", async () => {
  const preferences = open();
  // Returns the layout that was known before this visit replaces it, or null for a new show.
  const visit = (number: number) => {
    preferences.selectShowPreferences(show(`show-${number}`));
    const known = preferences.layout("main");
    preferences.setLayout("main", layout(number));
    return known;
  };
  for (let number = 1; number <= 32; number += 1) visit(number);
  // Using show 1 again must not make it newer. Show 33 then replaces it, although shows 2 to 32
  // were used longer ago.
  expect(visit(1)).toEqual(layout(1));
  visit(33);
  expect(await preferences.flushWindowPreferences()).toBe(true);
  expect(Object.keys(stored().shows ?? {})).toHaveLength(32);
  // Has to come before the visit to show 1. That one adds a new entry, which would push out show 2
  // as the oldest.
  expect(visit(2)).toEqual(layout(2));
  expect(visit(1)).toBeNull();
});

test("writes once for a whole drag, after its end", async () => {
  // Only the timers are faked. Everything else that the write to disk relies on keeps running, so
  // `written` can resolve.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  const preferences = open();
  const saveStates: string[] = [];
  const written = new Promise<void>((resolve) => {
    preferences.onWritten = () => {
      saveStates.push(preferences.windowPreferencesSaveState());
      resolve();
    };
  });
  // Each step restarts the delay of 150 ms after only 100 ms, so a whole second passes without a
  // write.
  for (let x = 0; x < 10; x += 1) {
    preferences.setLayout("main", layout(x));
    preferences.writeSoon();
    vi.advanceTimersByTime(100);
  }
  expect(stored).toThrow("ENOENT");
  expect(preferences.windowPreferencesSaveState()).toBe("pending");

  // The last timer has already run for 100 ms, so another 50 make it fire.
  vi.advanceTimersByTime(50);
  // The timer is gone, but its write has only been requested and must still count as pending.
  expect(preferences.windowPreferencesSaveState()).toBe("pending");
  await written;
  expect(saveStates).toEqual(["saved"]);
  expect(stored().windowLayouts).toEqual({ main: layout(9) });
});

test("a choice made during a write is saved by the next one, however long the disk takes", async () => {
  const preferences = open();
  const firstWrite = preferences.flushWindowPreferences();
  // Lets the first write start. Until then, another flush would return the same promise instead of
  // queueing a second write.
  await Promise.resolve();
  preferences.setLayout("main", layout(1));
  const secondWrite = preferences.flushWindowPreferences();
  preferences.setLayout("main", layout(2));
  // The second write hasn't started, so this flush joins it. Layout 2 is included although it was
  // set after that write was requested.
  expect(preferences.flushWindowPreferences()).toBe(secondWrite);
  expect(existsSync(file)).toBe(false);

  await firstWrite;
  // The first write has succeeded, but the state must not be "saved" while another one is waiting.
  expect(preferences.windowPreferencesSaveState()).toBe("pending");
  await secondWrite;
  expect(preferences.windowPreferencesSaveState()).toBe("saved");
  expect(stored().windowLayouts).toEqual({ main: layout(2) });
});

test("a failed write is reported, and the next one saves everything", async () => {
  // A folder can't be created where a file exists.
  const parent = path.join(folder, "profile");
  // An ordinary file takes the place of the folder that the preferences need, which makes the
  // write fail.
  writeFileSync(parent, "");
  file = path.join(parent, "windows.json");
  const preferences = open();
  const view = { mode: "unified", selectedOutputId: "main" } as const;
  const consolePreview = { mode: "mobile", orientation: "vertical", screens: 1, languages: ["en"] } as const;
  // The failure arrives as false, not as a rejection. The view and its preview stay in memory.
  expect(await preferences.rememberSettingsView({ ...view, consolePreview })).toBe(false);
  expect(preferences.windowPreferencesSaveState()).toBe("failed");

  rmSync(parent);
  // Leaves out `consolePreview`, which is then taken from the remembered view. Finding it on disk
  // below shows that the failed write lost nothing.
  expect(await preferences.rememberSettingsView({ ...view, mode: "per-screen" })).toBe(true);
  expect(preferences.windowPreferencesSaveState()).toBe("saved");
  expect(stored().settingsView).toEqual({ ...view, mode: "per-screen", consolePreview });
});
