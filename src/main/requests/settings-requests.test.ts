/*
 * Sends settings requests to a running show made by the test builders, with a real preset store in
 * a temporary folder. Requests go either through `ask` or through the page of an opened projection
 * window, and this choice decides which sender the handlers see. The outcome is then read in up to
 * three places: the reply, the last picture pushed to a page, and the settings that the store
 * loads from disk. The store, the show and the handlers are made anew for each test, in that
 * order, because each needs the one before.
 */
import { readdir, readFile, writeFile } from "node:fs/promises";
import path from "node:path";
import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { importedShow, openShow, type RunningShow, runningShow } from "../../../tests/builders/running-show";
import { temporaryFolder } from "../../../tests/builders/temporary-folder";
import type { ProjectionQuickAction } from "../../common/contract/projection-quick-action";
import type { ProjectionOutputSnapshot } from "../../common/contract/projection-snapshot";
import { PROJECTION_WINDOW_REQUESTS } from "../../common/contract/requests/projection-window-requests";
import type { ProjectionSettingsPreviewResult } from "../../common/contract/settings-preview";
import type { ImportedPackage } from "../packages/imported-package";
import { resolveLocalProjectionProfiles } from "../projection/local-profiles";
import { NativeProjectionPresetStore } from "../projection/settings-on-disk";
import { dispatchOperatorAction } from "../show/actions/dispatcher";
import { registerProjectionSettingsIpc } from "./settings-requests";

let running: RunningShow;
let folder: string;
let presetStore: NativeProjectionPresetStore;

beforeEach(() => {
  folder = temporaryFolder();
  // The same store is given to the show and read by `savedSettings`, so the tests see what the
  // show really wrote.
  presetStore = new NativeProjectionPresetStore({
    rootDir: path.join(folder, "presets"),
    appBuildId: "1.2.3",
    // A fixed clock keeps the times written by the store independent of the day of the test run.
    now: () => Date.parse("2030-03-10T12:00:00.000Z"),
  });
  running = runningShow({ projectionPresetStore: presetStore });
  registerProjectionSettingsIpc({ ...running, ...running.answers });
});

afterEach(async () => {
  // Edits are saved with a delay. Writing them now keeps a late write from falling into the next
  // test.
  await running.show.projectionAutoSave.flush();
});

const main = { outputId: "main" } as const;
/**
 * Reads the settings in force at each call, so a result kept from before an edit can serve as the
 * baseline for comparison.
 */
const settings = () => {
  const found = running.show.projectionSettings.resolve("main");
  if (!found) throw new Error("The main output has no settings.");
  return found;
};

const openMainOutput = () => openOutput("main", "2");

async function openOutput(outputId: ProjectionOutputId, displayId: string) {
  const { windows, shell } = running;
  windows.openNamedProjection(outputId, displayId);
  // The newest window is the one just opened. Its page is taken before the wait, during which
  // another window could take that place.
  const { page } = shell.windows.last;
  // Lets work that the opening has queued run first, so that the page is ready before a test uses
  // it.
  await new Promise((resolve) => setImmediate(resolve));
  return page;
}

/**
 * The output has to be reported as fitting before the show can go live, so the helper records it
 * without drawing anything. The sequence selects the cue: after `goLive(1)` the picture has cue
 * index 1.
 */
async function goLive(sequence = 0) {
  const { show } = running;
  show.readinessTracker.recordViewportFit("main", "fit");
  expect(await dispatchOperatorAction(show, { type: "go_live", sequence })).toMatchObject({ ok: true });
}

/**
 * Undefined if nothing has been pushed to the page yet.
 */
const lastPicture = (page: RunningShow["shell"]["windows"]["last"]["page"]) => page.pushes.at(-1)?.payload;

/** Returns the settings that a restart would load. */
async function savedSettings({ verified }: ImportedPackage = importedShow()) {
  // Forces the delayed write, since the store would otherwise still return the state before the
  // edit.
  await running.show.projectionAutoSave.flush();
  return presetStore.load(verified.manifest, resolveLocalProjectionProfiles(verified.profiles));
}

describe("the toolbar of a projection window", () => {
  test("changes the picture during a live show, and the change is saved", async () => {
    const { show } = running;
    await goLive();
    const page = await openMainOutput();
    const act = (action: ProjectionQuickAction) =>
      page.invoke(PROJECTION_WINDOW_REQUESTS.applyQuickAction.name, action);
    // The colour is sent in capitals and comes back as "#ffe0a0" below, so it is normalised on the
    // way.
    expect(await act({ type: "set_text_color", color: "#FFE0A0" })).toEqual({ ok: true, code: "ok" });
    expect(await act({ type: "nudge_vertical", delta: 2 })).toMatchObject({ ok: true });
    expect(lastPicture(page)).toMatchObject({
      revision: show.projectionRenderRevision,
      quickControls: { textColor: "#ffe0a0", offsetYPercent: 2 },
    });
    // Comparing the stored record with the settings in force covers both edits at once.
    expect((await savedSettings()).get("main")).toEqual(settings());
    // Colour and position may change during a live show, but the transparent background may not.
    expect(await act({ type: "toggle_transparent_background" })).toEqual({ ok: false, code: "live_locked" });
  });

  test("starts from the visible font size when it replaces the automatic one", async () => {
    const page = await openMainOutput();
    const shownPx = () =>
      (lastPicture(page) as { model: { visual: { fontSizePx: number } } }).model.visual.fontSizePx;
    await dispatchOperatorAction(running.show, { type: "reactivate" });
    // The automatic mode has no stored size to go by, so the size actually drawn is taken from the
    // picture. It must become the manual size, or the text would jump at the switch.
    const before = shownPx();
    expect(settings().setup.fontSizeMode).toBe("auto");
    await page.invoke(PROJECTION_WINDOW_REQUESTS.applyQuickAction.name, { type: "auto_font_size" });
    expect(settings()).toMatchObject({ preset: { fontSizePx: before }, setup: { fontSizeMode: "manual" } });
    expect(shownPx()).toBe(before);
  });

  test("shows the safe area on a black output before a show, and only as a frame during one", async () => {
    const { show } = running;
    const page = await openMainOutput();
    await page.invoke(PROJECTION_WINDOW_REQUESTS.applyQuickAction.name, { type: "toggle_safe_area_guide" });
    // Outside a show the guide also lifts the blackout, so that there is a picture to frame.
    expect(show.projectionState).toMatchObject({ safeAreaGuideActive: true, blackoutActive: false });
    expect(lastPicture(page)).toMatchObject({ model: { mode: "cue", safeAreaGuideActive: true } });
    const balcony = await openOutput("screen-b", "3");
    await balcony.invoke(PROJECTION_WINDOW_REQUESTS.applyQuickAction.name, {
      type: "toggle_safe_area_guide",
    });
    // The second toggle comes from another output and must not switch the guide off: it is now
    // expected on both.
    for (const output of [page, balcony]) {
      expect(lastPicture(output)).toMatchObject({ model: { safeAreaGuideActive: true } });
    }
    await goLive();
    await dispatchOperatorAction(show, { type: "blackout" });
    await page.invoke(PROJECTION_WINDOW_REQUESTS.applyQuickAction.name, { type: "toggle_safe_area_guide" });
    // The same button during a live show turns the guide on but leaves the blackout in force, so
    // no text appears before the audience.
    expect(show.projectionState).toMatchObject({ safeAreaGuideActive: true, blackoutActive: true });
  });

  test("makes the background transparent if the desktop supports it", async () => {
    const { shell, windows } = running;
    const page = await openMainOutput();
    const toggle = () =>
      page.invoke(PROJECTION_WINDOW_REQUESTS.applyQuickAction.name, {
        type: "toggle_transparent_background",
      });
    shell.windows.supportsTransparency = false;
    // Without support from the desktop the request is refused, and the window stays as it is.
    expect(await toggle()).toEqual({ ok: false, code: "not_ready" });
    shell.windows.supportsTransparency = true;
    expect(await toggle()).toEqual({ ok: true, code: "ok" });
    // The reply comes before the change. Only after another turn of the event loop is the output
    // transparent, which is why the test looks twice.
    expect(windows.isOutputTransparent("main")).toBe(false);
    await new Promise((resolve) => setImmediate(resolve));
    expect(windows.isOutputTransparent("main")).toBe(true);
    expect(shell.windows.last.options.isTransparent).toBe(true);
  });

  test("only works in an open projection window", async () => {
    const action = { type: "reset_offsets" };
    // These requests don't come from a projection page, so there is no window that they could
    // apply to.
    expect(await running.ask(PROJECTION_WINDOW_REQUESTS.applyQuickAction, action)).toEqual({
      ok: false,
      code: "invalid_request",
    });
    expect(await running.ask(PROJECTION_WINDOW_REQUESTS.closeWindow)).toEqual({
      ok: false,
      code: "invalid_request",
    });
    expect(await running.ask(PROJECTION_WINDOW_REQUESTS.toggleFullscreen)).toEqual({
      ok: false,
      code: "invalid_request",
    });
  });

  test("closes its window, and only moves it outside full screen", async () => {
    const page = await openMainOutput();
    const move = () =>
      page.invoke(PROJECTION_WINDOW_REQUESTS.applyQuickAction.name, {
        type: "move_window",
        direction: "left",
      });
    expect(await page.invoke(PROJECTION_WINDOW_REQUESTS.toggleFullscreen.name)).toMatchObject({ ok: true });
    // The first toggle has entered full screen, where a move is refused. The second leaves it
    // again, and the same move succeeds.
    expect(await move()).toEqual({ ok: false, code: "not_ready" });
    expect(await page.invoke(PROJECTION_WINDOW_REQUESTS.toggleFullscreen.name)).toMatchObject({ ok: true });
    expect(await move()).toMatchObject({ ok: true });
    expect(await page.invoke(PROJECTION_WINDOW_REQUESTS.closeWindow.name)).toMatchObject({ ok: true });
    expect(running.windows.getProjectionState().open).toBe(false);
  });
});

describe("an edit in the settings", () => {
  // Sends complete settings, as the request expects, with only the named fields changed. A refusal
  // can therefore be traced to these fields.
  const update = (change: object, setup: object = {}) => {
    const { preset, setup: inForce } = settings();
    return running.ask("updateProjectionSettings", {
      ...main,
      preset: { ...preset, ...change },
      setup: { ...inForce, ...setup },
    });
  };

  test("can't change what the package determines", async () => {
    // The language and the id come from the package. Trying to change either is refused as a whole
    // instead of being ignored.
    expect(await update({ language: "fr" })).toEqual({ ok: false, code: "invalid_request" });
    expect(await update({ id: "another" })).toEqual({ ok: false, code: "invalid_request" });
    running.show.activePackage = null;
    expect(await update({ maxLines: 4 })).toEqual({ ok: false, code: "not_ready" });
  });

  test("closes the outputs that the show no longer uses, and no others", async () => {
    const { ask, shell, show, windows } = running;
    const openOutputs = () =>
      windows.getProjectionState().outputs.flatMap(({ open, outputId }) => (open ? [outputId] : []));
    // The number of screens is raised first, so that the show uses all three outputs opened below.
    await update({}, { screenCount: "3" });
    for (const [outputId, displayId] of [
      ["main", "1"],
      ["screen-b", "2"],
      ["screen-c", "3"],
    ] as const) {
      windows.openNamedProjection(outputId, displayId);
    }
    // The package's own settings are for a single output.
    for (const outputId of ["main", "screen-b"] as const) {
      expect(await ask("restoreProjectionSettings", { outputId })).toMatchObject({ ok: true });
      // Read after the restore, so the edit starts from the package's own settings and not from
      // those before it.
      const own = show.projectionSettings.resolve(outputId);
      const preset = { ...own?.preset, textColor: "#112233" };
      expect(await ask("updateProjectionSettings", { outputId, preset, setup: own?.setup })).toMatchObject({
        ok: true,
      });
    }
    // Neither restoring nor editing a single output may count as a reduction of the screens, so
    // the three windows stay open.
    expect(openOutputs()).toEqual(["main", "screen-b", "screen-c"]);
    expect((await savedSettings()).get("main")?.setup.screenCount).toBe("3");

    // A lost output has left its display black. Go Live ends the message about it.
    shell.displays.unplug(3);
    windows.clearProjectionRecovery();
    // Lowering the number to "1" drops the second and third output. "screen-b" still has a window
    // to close, while "screen-c" has already lost its display.
    await update({}, { screenCount: "1" });
    expect(openOutputs()).toEqual(["main"]);
    // Display 3 has to be given back although its window was lost before. Display 2 doesn't
    // appear, because its window was closed in the normal way.
    expect(shell.windows.releasedDisplays).toEqual([3]);
  });
});

describe("a file of settings", () => {
  // The ending is in capitals, so each use of this path also shows that the check of the file type
  // ignores case.
  const exported = () => path.join(folder, "chosen.JSON");

  test("moves the look to another output, but not the values that belong to its package", async () => {
    const { shell, ask } = running;
    // Each dialog takes one path: the export the first, the import the second. Both are the same,
    // so the import reads what the export has written.
    shell.dialogs.files.push(exported(), exported());
    // The language and the number of screens are set along with the colour, so that the file holds
    // values which the import has to leave out.
    await running.show.projectionSettings.update("main", {
      preset: { ...settings().preset, textColor: "#112233", language: "en" },
      setup: { ...settings().setup, screenCount: "2" },
    });
    expect(await ask("exportProjectionSettings", main)).toEqual({ ok: true, code: "ok" });
    expect(shell.dialogs.shownFileDialogs[0]).toMatchObject({
      filters: [{ name: "Orrivane Cue Projection Preset", extensions: ["json"] }],
    });
    const before = running.show.projectionSettings.resolve("screen-b");
    expect(await ask("importProjectionSettings", { outputId: "screen-b" })).toEqual({ ok: true, code: "ok" });
    // Only the colour has moved. The id, the language and the number of screens are still those
    // "screen-b" had before.
    expect(running.show.projectionSettings.resolve("screen-b")).toMatchObject({
      preset: { textColor: "#112233", id: before?.preset.id, language: before?.preset.language },
      setup: { screenCount: before?.setup.screenCount },
    });
  });

  test.each([
    { name: "no JSON", file: "settings.json", content: "{", code: "preset_invalid" },
    { name: "too large", file: "settings.json", content: " ".repeat(131_073), code: "preset_invalid" },
    { name: "of another type", file: "settings.txt", content: "{}", code: "preset_invalid" },
    { name: "missing", file: "settings.json", content: null, code: "preset_io_failed" },
  ])("is refused when it is $name", async ({ file, content, code }) => {
    const chosen = path.join(folder, file);
    // The missing file is chosen but never written. It fails on the disk and gets another code
    // than the three files that exist but hold no usable settings.
    if (content !== null) await writeFile(chosen, content);
    running.shell.dialogs.files.push(chosen);
    expect(await running.ask("importProjectionSettings", main)).toMatchObject({ ok: false, code });
  });

  test.each(["exportProjectionSettings", "importProjectionSettings"] as const)(
    "%s does nothing when another show was opened during the dialog",
    async (request) => {
      const { shell, show, ask } = running;
      shell.dialogs.files.push(exported());
      // Made before the dialogs are replaced, so there is a valid file to import and a known
      // content to compare with later.
      await ask("exportProjectionSettings", main);
      const content = await readFile(exported(), "utf8");
      // The export gets a new name, so that any write would be visible. The import gets a valid
      // file, so only the change of show can stop it.
      const chosen = request === "exportProjectionSettings" ? path.join(folder, "new.json") : exported();
      // The other show opens while the operator is still choosing, and the dialog then returns a
      // path as if nothing had happened.
      const choose = async () => {
        openShow(show, importedShow("11111111-8a0b-4c39-9d6a-2b9c3a7f1e10"));
        return chosen;
      };
      vi.spyOn(shell.dialogs, "saveFile").mockImplementation(choose);
      vi.spyOn(shell.dialogs, "openFile").mockImplementation(choose);
      show.projectionSettings.update("main", {
        ...settings(),
        preset: { ...settings().preset, textColor: "#445566" },
      });
      expect(await ask(request, main)).toEqual({ ok: false, code: "not_ready" });
      expect(await readdir(folder)).not.toContain("new.json");
      expect(await readFile(exported(), "utf8")).toBe(content);
      // The new show must have kept its own look. An import that ignored the change would have
      // marked "main" as customized.
      expect(show.projectionSettings.isCustomized("main")).toBe(false);
    },
  );

  test("is cancelled with its dialog", async () => {
    // No path has been queued for the dialogs, which here means that the operator closes them
    // without a choice.
    expect(await running.ask("exportProjectionSettings", main)).toEqual({ ok: false, code: "cancelled" });
    expect(await running.ask("importProjectionSettings", main)).toEqual({ ok: false, code: "cancelled" });
  });
});

test("settings can be saved on demand, and reset to the package's look permanently", async () => {
  const { show, ask } = running;
  const baseline = settings();
  show.projectionSettings.update("main", {
    ...baseline,
    preset: { ...baseline.preset, textColor: "#112233" },
  });
  expect(await ask("saveProjectionSettings", main)).toEqual({ ok: true, code: "ok" });
  expect((await savedSettings()).get("main")?.preset.textColor).toBe("#112233");

  // This edit is left unsaved on purpose. If its delayed write came after the deletion, the record
  // would return.
  show.projectionSettings.update("main", {
    ...baseline,
    preset: { ...baseline.preset, textColor: "#445566" },
  });
  expect(await ask("restoreProjectionSettings", main)).toEqual({ ok: true, code: "ok" });
  expect(settings()).toEqual(baseline);
  // `savedSettings` flushes once more before it loads, so a write still waiting after the restore
  // would be noticed here.
  expect((await savedSettings()).has("main")).toBe(false);
});

test("a failed save is reported", async () => {
  // A plain file takes the place of the store's folder, so writing a record inside it has to fail.
  await writeFile(path.join(folder, "presets"), "not a folder");
  expect(await running.ask("saveProjectionSettings", main)).toEqual({
    ok: false,
    code: "preset_io_failed",
    diagnosticCode: "DODAZEZEV_SETTINGS_SAVE_IO_FAILED",
  });
});

describe("a settings preview", () => {
  // Target 3 is expected as cue index 3. The other tests rely on this, since it differs from the
  // first cue and from the one shown live.
  const preview = (request: object = {}) =>
    running.ask("getProjectionSettingsPreview", {
      ...main,
      target: 3,
      ...request,
    }) as Promise<ProjectionSettingsPreviewResult>;

  test("is shown on the output until the previews end, but never during a show", async () => {
    const { ask } = running;
    const page = await openMainOutput();
    expect(await preview({ presentOnOutput: true })).toMatchObject({
      ok: true,
      preview: { count: 5, cueIndex: 3 },
    });
    expect(lastPicture(page)).toMatchObject({ model: { mode: "cue", debug: { cueIndex: 3 } } });
    await ask("endProjectionSettingsPreview");
    // Ending the previews brings back the black output from before, not the first cue of the show.
    expect(lastPicture(page)).toMatchObject({ model: { mode: "blackout" } });

    await goLive(1);
    // The request succeeds during a show because the console still gets its preview. Only the
    // output must not change.
    expect(await preview({ presentOnOutput: true })).toMatchObject({ ok: true });
    // Pushes a new picture, so the check below reads a current one and not a leftover from before
    // the request.
    running.windows.broadcastSnapshot();
    expect(lastPicture(page)).toMatchObject({ model: { debug: { cueIndex: 1 } } });
  });

  describe.each([
    { end: "the operator returns to the console", act: () => running.ask("endProjectionSettingsPreview") },
    { end: "the console's page dies", act: () => running.shell.windows.opened[0]?.page.die() },
  ])("when $end,", ({ act }) => {
    test("leaves the output black, even if a test card was shown", async () => {
      const page = await openMainOutput();
      await preview({ presentOnOutput: true });
      await dispatchOperatorAction(running.show, { type: "test_card" });
      // Marks how much the page has received, so that only the pictures caused by the ending are
      // examined. One wrong picture in between would be missed by looking at the last alone.
      const pushes = page.pushes.length;
      await act();
      const seen = page.pushes
        .slice(pushes)
        .map(({ payload }) => (payload as ProjectionOutputSnapshot).model);
      expect(seen.at(-1)).toMatchObject({ mode: "blackout" });
      // The show's first line must never appear, not even for a moment.
      expect(seen.filter(({ mode, debug }) => mode === "cue" && debug.cueIndex === 0)).toEqual([]);
    });

    test("leaves the safe-area guide on until it is switched off, and the output is black then", async () => {
      const page = await openMainOutput();
      const toggleGuide = () =>
        page.invoke(PROJECTION_WINDOW_REQUESTS.applyQuickAction.name, { type: "toggle_safe_area_guide" });
      await preview({ presentOnOutput: true });
      await toggleGuide();
      await act();
      // The guide was switched on separately and survives the end of the preview, which keeps a
      // cue on the output as its background. Only switching it off makes the output black.
      expect(lastPicture(page)).toMatchObject({ model: { mode: "cue", safeAreaGuideActive: true } });
      await toggleGuide();
      expect(lastPicture(page)).toMatchObject({ model: { mode: "blackout", safeAreaGuideActive: false } });
    });
  });

  test("disappears when another show is opened", async () => {
    const page = await openMainOutput();
    await preview({ presentOnOutput: true });
    // The package comes from the same builder without another id. Opening it again is already
    // enough to end the preview.
    openShow(running.show, importedShow());
    running.windows.broadcastSnapshot();
    expect(lastPicture(page)).toMatchObject({ model: { mode: "blackout" } });
  });

  test("reports why it can't be built", async () => {
    // "fr" is not a language of this show, and that is reported before a model is built for the
    // requested lane.
    expect(await preview({ contentLane: "mobile", language: "fr" })).toMatchObject({
      code: "invalid_request",
      diagnosticCode: "DODAZEZEV_SETTINGS_PREVIEW_UNSUPPORTED_LANGUAGE",
    });
    running.show.activePackage = null;
    expect(await preview()).toMatchObject({
      code: "not_ready",
      diagnosticCode: "DODAZEZEV_SETTINGS_PREVIEW_NO_ACTIVE_PACKAGE",
    });
  });
});

test("the operator's view is saved, but only with languages of the show", async () => {
  const remember = (languages: readonly string[]) =>
    running.ask("rememberProjectionPreferences", {
      type: "settings_view",
      view: {
        mode: "unified",
        selectedOutputId: "main",
        consolePreview: { mode: "mobile", orientation: "vertical", screens: 1, languages },
      },
    });
  // One language that the show doesn't have is enough to refuse the whole view. The list isn't cut
  // down to the valid ones.
  expect(await remember(["en", "fr"])).toEqual({ ok: false, code: "invalid_request" });
  expect(await remember(["de"])).toEqual({ ok: true, code: "ok" });
  expect(running.show.preferences.settingsView()?.consolePreview?.languages).toEqual(["de"]);
});

test("a blackout can be ended in the settings only during a show, and not while it is locked", async () => {
  const { ask, show, access, control } = running;
  expect(await ask("reactivateProjection")).toEqual({ ok: true, code: "ok" });
  // Before a show the request is answered with "ok" but does nothing: the output stays black and
  // nothing is published.
  expect(show.projectionState.blackoutActive).toBe(true);
  expect(control.published).toEqual([]);
  await goLive();
  await dispatchOperatorAction(show, { type: "blackout" });
  expect(await ask("reactivateProjection")).toEqual({ ok: true, code: "ok" });
  expect(show.projectionState.blackoutActive).toBe(false);
  access.status = "locked";
  // The show is still live here, so it is the lock alone that turns the same request into a
  // refusal.
  expect(await ask("reactivateProjection")).toEqual({ ok: false, code: "not_ready" });
});
