/*
 * Runs the auto-save with a real settings store, fake timers and a list in place of the disk. An
 * edit goes to the store, whose update hook schedules the save, and the write then runs after the
 * delay or by an explicit flush. `duringWrite` lets a test edit, restore, switch the show or fail
 * in the middle of a write, which is where the order of steps matters.
 */
import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { replaceAt } from "../../../tests/builders/replace-at";
import { showPackageDocuments } from "../../../tests/builders/show-package-documents";
import { resolveLocalProjectionProfiles } from "./local-profiles";
import { ProjectionSettingsAutoSave } from "./settings-auto-save";
import { ProjectionSettingsStore } from "./settings-in-force";

const { manifest, profiles } = showPackageDocuments();
const localProfiles = resolveLocalProjectionProfiles(profiles);
/**
 * A separate object with another revision. The auto-save compares manifests by identity, so this
 * counts as another package.
 */
const nextRevision = replaceAt(manifest, "source.revisionId", "revision-8");

let store: ProjectionSettingsStore;
let autoSave: ProjectionSettingsAutoSave;
let active: typeof manifest;
let now: number;
let disk: string[];
/** Called during each write. */
let duringWrite: () => unknown;

beforeEach(() => {
  vi.useFakeTimers();
  store = new ProjectionSettingsStore();
  store.reset(localProfiles);
  active = manifest;
  now = Date.parse(manifest.createdAt);
  disk = [];
  duringWrite = () => undefined;
  const record = ({ source }: typeof manifest, outputId: ProjectionOutputId) =>
    `${source.revisionId} ${outputId}`;
  // The constructor sets the store's update and restore hooks, so the tests never call `schedule`
  // themselves.
  autoSave = new ProjectionSettingsAutoSave({
    settings: store,
    // Read anew on each call, so a test switches the package by assigning `active`.
    manifest: () => active,
    save: async (owner, outputId, settings) => {
      // Runs before the entry is added, so a write that throws leaves nothing in the list.
      await duringWrite();
      disk.push(`${record(owner, outputId)}: ${settings.preset.fontSizePx}`);
    },
    remove: async (owner, outputId) => {
      disk.push(`${record(owner, outputId)}: gone`);
    },
    // While the program quits, the last write may still be running after the windows have closed.
    changed: () => {
      throw new Error("No window.");
    },
    now: () => now,
  });
});
afterEach(() => {
  vi.useRealTimers();
});

function edit(fontSizePx: number, outputId: ProjectionOutputId = "main"): void {
  const inForce = store.resolve(outputId);
  if (!inForce) throw new Error(`No ${outputId}.`);
  store.update(outputId, replaceAt(inForce, "preset.fontSizePx", fontSizePx));
}

test("writes once for several quick edits, and the outputs in the order of their edits", async () => {
  for (const fontSizePx of [60, 61]) edit(fontSizePx);
  edit(70, "screen-b");
  // Replaces the settings of the waiting save but keeps its place, so "main" is still written
  // before "screen-b", with 62.
  edit(62);
  // Each edit restarts the delay of 150 ms, so nothing is written after 149.
  await vi.advanceTimersByTimeAsync(149);
  expect(disk).toEqual([]);
  expect(store.saveState("main")).toBe("pending");

  await vi.advanceTimersByTimeAsync(1);
  expect(disk).toEqual(["revision-7 main: 62", "revision-7 screen-b: 70"]);
  expect(store.saveState("main")).toBe("saved");
  expect(store.isDirty("main")).toBe(false);
});

test("edits during a write are written before the flush ends", async () => {
  edit(60);
  duringWrite = () => {
    // The hook clears itself first. Otherwise the second write would cause another edit, and the
    // flush would never end.
    duringWrite = () => undefined;
    edit(61);
  };
  expect(await autoSave.flush()).toBe(true);
  expect(disk).toEqual(["revision-7 main: 60", "revision-7 main: 61"]);
  expect(store.resolve("main")?.preset.fontSizePx).toBe(61);
  expect(store.isDirty("main")).toBe(false);
});

test("edits are saved for the show they belong to, even if another one was opened meanwhile", async () => {
  edit(60);
  edit(70, "screen-b");
  duringWrite = () => {
    duringWrite = () => undefined;
    // The write for "main" is running and the one for "screen-b" is waiting. Both keep the
    // manifest they were scheduled with, so the new edit of "screen-b" gets an entry of its own
    // instead of replacing the 70.
    active = nextRevision;
    store.reset(localProfiles);
    edit(80, "screen-b");
  };
  await autoSave.flush();
  expect(disk).toEqual(["revision-7 main: 60", "revision-7 screen-b: 70", "revision-8 screen-b: 80"]);
  // The write for "main" ended after the switch, so it must not mark anything in the new show.
  expect(store.isCustomized("main")).toBe(false);
  expect(store.saveState("main")).toBe("idle");
});

test("a failed write doesn't stop the others, and is repeated by the next flush", async () => {
  edit(60);
  edit(70, "screen-b");
  duringWrite = () => {
    duringWrite = () => undefined;
    throw new Error("The disk is full.");
  };
  expect(await autoSave.flush()).toBe(false);
  expect(store.saveState("main")).toBe("failed");
  expect(store.isDirty("main")).toBe(true);
  expect(store.saveState("screen-b")).toBe("saved");
  // The flush schedules failed outputs again without a new edit. "main" therefore comes after
  // "screen-b" on the disk.
  expect(await autoSave.flush()).toBe(true);
  expect(disk).toEqual(["revision-7 screen-b: 70", "revision-7 main: 60"]);
});

test("another package can be opened although the last edits of an expired one couldn't be saved", async () => {
  edit(60);
  duringWrite = () => {
    throw new Error("The disk is full.");
  };
  expect(await autoSave.flushBeforeReplacement()).toBe(false);
  // A package counts as expired from the very moment of `notAfter`. Before it, the failed save
  // still holds back the replacement.
  now = Date.parse(manifest.notAfter);
  expect(await autoSave.flushBeforeReplacement()).toBe(true);
});

test("pending and running writes don't bring back the edits of a restored output", async () => {
  edit(60);
  // The save is still waiting here, so restoring just drops it and nothing reaches the disk.
  store.restore("main");
  expect(await autoSave.flush()).toBe(true);
  expect(disk).toEqual([]);

  edit(61);
  // This write can't be stopped any more. It is marked as revoked and its record is removed once
  // it has ended.
  duringWrite = () => store.restore("main");
  await autoSave.flush();
  expect(disk).toEqual(["revision-7 main: 61", "revision-7 main: gone"]);
  expect(store.isCustomized("main")).toBe(false);
});
