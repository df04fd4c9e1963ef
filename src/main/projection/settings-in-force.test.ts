/*
 * Checks which settings of an output are in force: the package's own look, the saved one or the
 * operator's edit. Each test starts with a fresh store that is reset to the package without saved
 * looks. The tests then update, save and restore outputs, and check what is in force and what
 * still has to be saved.
 */
import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type { ProjectionSettings } from "@lanternquill/projection-core/settings/output-setup";
import { beforeEach, expect, test } from "vitest";
import { replaceAt } from "../../../tests/builders/replace-at";
import { showPackageDocuments } from "../../../tests/builders/show-package-documents";
import { resolveLocalProjectionProfiles } from "./local-profiles";
import { ProjectionSettingsStore } from "./settings-in-force";

const { manifest, profiles } = showPackageDocuments();
const localProfiles = resolveLocalProjectionProfiles(profiles);

let store: ProjectionSettingsStore;
let updated: ProjectionOutputId[];
beforeEach(() => {
  store = new ProjectionSettingsStore();
  store.reset(localProfiles, new Map(), manifest.languages);
  updated = [];
  // Set after the reset, so the list holds just the updates that the test itself causes.
  store.onUpdate = (outputId) => updated.push(outputId);
});

/** The package's settings with one value changed. */
function look(place: string, value: unknown, outputId: ProjectionOutputId = "main"): ProjectionSettings {
  const baseline = store.baseline(outputId);
  if (!baseline) throw new Error(`No ${outputId}.`);
  return replaceAt(baseline, place, value);
}

test.each([
  { place: "preset.id", value: "another" },
  { place: "preset.language", value: "fr" },
  { place: "setup.secondaryLanguage", value: "en" },
  { place: "setup.tertiaryLanguage", value: "en" },
])(
  "refuses settings whose $place belongs to the package, from the operator and from disk",
  ({ place, value }) => {
    // Everything else equals the package's look, so the refusal can only come from this one value.
    const foreign = look(place, value);
    expect(store.update("main", foreign)).toEqual({ ok: false });
    // A refused look from disk doesn't make the reset fail. The output simply keeps the package's
    // look.
    store.reset(localProfiles, new Map([["main", foreign]]), manifest.languages);
    expect(store.isCustomized("main")).toBe(false);
  },
);

test("edits override the saved look, which overrides the package's", () => {
  const saved = look("preset.fontSizePx", 60);
  const edited = look("preset.fontSizePx", 61);
  store.reset(localProfiles, new Map([["main", saved]]), manifest.languages);

  // The saved look is already in force, so the update succeeds without a change and the hook isn't
  // called.
  expect(store.update("main", saved)).toEqual({ ok: true, changed: false });
  expect(updated).toEqual([]);
  expect(store.update("main", edited)).toEqual({ ok: true, changed: true });
  // "main" is both dirty and saved: the edit with 61 is in force, while the saved look with 60
  // remains beneath it.
  expect(store.configured(localProfiles.outputs)).toEqual({
    settingsByOutput: new Map([["main", edited]]),
    dirtyOutputIds: new Set(["main"]),
    savedOutputIds: new Set(["main"]),
  });

  // The edit was undone, so nothing has to be saved, but the outputs have to be redrawn.
  expect(store.update("main", saved)).toEqual({ ok: true, changed: true });
  expect(store.isDirty("main")).toBe(false);
  expect(updated).toEqual(["main", "main"]);

  // Drops the edit and the saved look together. The second call returns false because nothing is
  // left to drop.
  expect(store.restore("main")).toBe(true);
  expect(store.resolve("main")).toEqual(store.baseline("main"));
  expect(store.saveState("main")).toBe("idle");
  expect(store.restore("main")).toBe(false);
});

test("keeps edits that were made while an earlier look was being saved", () => {
  store.update("main", look("preset.fontSizePx", 60));
  // Holds the look with 60, which is what a running write would put on disk.
  const capture = store.captureSave("main");
  store.update("main", look("preset.fontSizePx", 61));

  // Only the captured 60 counts as saved. The later 61 stays in force and dirty, so it will still
  // be written.
  expect(store.markSaved("main", capture)).toBe(true);
  expect(store.resolve("main")?.preset.fontSizePx).toBe(61);
  expect(store.isDirty("main")).toBe(true);
  // Without a capture, the settings now in force count as saved.
  expect(store.markSaved("main")).toBe(true);
  expect(store.isDirty("main")).toBe(false);
});

test("ignores the saved look of an earlier show", () => {
  store.update("main", look("preset.fontSizePx", 60));
  const capture = store.captureSave("main");
  // The reset makes the capture outdated, so a write that ends late can't carry the old show's
  // look into the new one.
  store.reset(localProfiles);
  expect(store.markSaved("main", capture)).toBe(false);
  expect(store.isCustomized("main")).toBe(false);
});
