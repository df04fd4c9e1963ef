/*
 * Runs the whole program on a temporary folder and checks what survives when a package is
 * replaced: looks, preferences, position and open outputs. Each test starts with revision 1 of one
 * show stored and open. Downloading stores a package and prepares its settings, and a second call
 * opens it or applies it as a correction. A restart is simulated by starting the same computer
 * again, which reads the same folder, so pending saves must be flushed or awaited first.
 */
import { readdir, writeFile } from "node:fs/promises";
import path from "node:path";
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { temporaryFolder } from "../../../../tests/builders/temporary-folder";
import { PASSWORD, type ProgramRun, TheatreComputer } from "../../../../tests/builders/theatre-computer";
import { sampleShow } from "../../../../tools/sample-show/sample-show";
import { configuredOutputModels } from "../configured-outputs";
import { restoreCachedPackage } from "./cached-show";

let folder: string;
let computer: TheatreComputer;
/**
 * Replaced at each simulated restart. The helpers read it when they are called, but a `show` that
 * was destructured earlier still belongs to the previous run.
 */
let run: ProgramRun;

beforeEach(async () => {
  folder = temporaryFolder();
  computer = new TheatreComputer(folder);
  run = await computer.start();
  run.synced.activatePackage(await run.download(computer.station.publish("hamlet")));
});

/** Enlarges the captions of the main output, like the operator would. */
function enlargeCaptions(): number {
  const { projectionSettings } = run.show;
  const settings = projectionSettings.resolve("main");
  if (!settings) throw new Error("The show has no main output.");
  // Adds to the current size, so a second call gives yet another size, which tells two edits
  // apart.
  const fontSizePx = settings.preset.fontSizePx + 4;
  projectionSettings.update("main", { ...settings, preset: { ...settings.preset, fontSizePx } });
  return fontSizePx;
}

const captionSize = () => run.show.projectionSettings.resolve("main")?.preset.fontSizePx;

test("a new revision of the open show keeps its look, including unsaved edits", async () => {
  const fontSizePx = enlargeCaptions();
  const next = await run.download(computer.station.publish("hamlet", { revision: 2 }));
  run.synced.activatePackage(next);
  expect(captionSize()).toBe(fontSizePx);
  // Only the settings of the new revision are kept.
  await vi.waitFor(async () => {
    // Waits because the import doesn't await the deletion of the replaced settings.
    expect(await readdir(path.join(folder, "projection-presets-v1"))).toHaveLength(1);
  });
  // The list must have exactly this one entry, because both revisions have the same job and the
  // new one takes the place of the old.
  expect(run.show.cachedPackages).toMatchObject([
    {
      revisionId: next.verified.manifest.source.revisionId,
      cacheStatus: "ready",
      offlinePasswordReady: true,
    },
  ]);
});

test("a new revision keeps the show's look, even if another show is open", async () => {
  const fontSizePx = enlargeCaptions();
  run.synced.activatePackage(await run.download(computer.station.publish("macbeth")));
  // Shows that the look doesn't leak into the other show. Otherwise the last check would also pass
  // if the size simply never changed.
  expect(captionSize()).not.toBe(fontSizePx);
  run.synced.activatePackage(await run.download(computer.station.publish("hamlet", { revision: 2 })));
  expect(captionSize()).toBe(fontSizePx);
});

test("a look that is edited during the download of a new revision is kept, also after a restart", async () => {
  const next = await run.download(computer.station.publish("hamlet", { revision: 2 }));
  // The settings for the new revision were already loaded during the download, so they lack this
  // edit. It only survives because activation takes the looks over from the open show.
  const fontSizePx = enlargeCaptions();
  run.synced.activatePackage(next);
  expect(captionSize()).toBe(fontSizePx);
  await run.show.projectionAutoSave.flush();
  run = await computer.start();
  expect(captionSize()).toBe(fontSizePx);
});

describe("the whole setup of a show is there again", () => {
  // Vitest runs a function returned by `beforeEach` as cleanup, and a spy is a function, so `void`
  // discards it.
  beforeEach(() => void vi.spyOn(console, "warn").mockReturnValue());
  afterEach(() => {
    // The shifted date would otherwise reach the following tests.
    vi.useRealTimers();
    vi.restoreAllMocks();
  });

  // Collects values from projection settings, projection state and preferences, so that one
  // comparison covers all three.
  const currentSetup = () => {
    const { projectionSettings, projectionState, preferences } = run.show;
    const { preset, setup } = projectionSettings.resolve("main") ?? {};
    return {
      name: preset?.name,
      fontSizePx: preset?.fontSizePx,
      screenCount: setup?.screenCount,
      showsDirections: !projectionState.skipStageDirections,
      display: preferences.preferredDisplay("screen-b"),
    };
  };

  // The renewed package has the same job and finds its predecessor by that. The other deployment
  // has a new job, so it falls back to another copy of the same show.
  test.each([
    { way: "when it is renewed after it has expired", daysLater: 400, changes: {} },
    {
      way: "in another deployment",
      daysLater: 1,
      changes: { jobId: "0c6b3d1e-55aa-4e0b-9d52-7f7a3c1b2d4e" },
    },
  ])("$way", async ({ daysLater, changes }) => {
    const { show, windows, act } = run;
    const settings = show.projectionSettings.resolve("main");
    if (!settings) throw new Error("The show has no main output.");
    show.projectionSettings.update("main", {
      preset: { ...settings.preset, name: "Balcony", fontSizePx: 61 },
      setup: { ...settings.setup, screenCount: "3" },
    });
    // A newly opened show skips stage directions, so only the restored preference can make this
    // value survive.
    await act({ type: "set_skip_stage_directions", active: false });
    await windows.rememberDisplay("screen-b", "3");
    await show.projectionAutoSave.flush();
    const chosen = currentSetup();
    expect(chosen).toEqual({
      name: "Balcony",
      fontSizePx: 61,
      screenCount: "3",
      showsDirections: true,
      display: "3",
    });

    // Only `Date` is faked, so timers keep running and the waiting below still works. 400 days are
    // 34,560,000,000 ms.
    vi.useFakeTimers({ now: Date.now() + daysLater * 24 * 60 * 60 * 1000, toFake: ["Date"] });
    run = await computer.start();
    // Published once just to get the source of revision 2, of which the second call may then
    // change the job.
    const { source } = computer.station.publish("hamlet", { revision: 2 }).verified.manifest;
    const next = computer.station.publish("hamlet", { revision: 2 }, { source: { ...source, ...changes } });
    run.synced.activatePackage(await run.download(next));
    expect(currentSetup()).toEqual(chosen);
    // The preferences are saved in the background, and the next start must find them on the disk.
    await vi.waitFor(() => expect(run.show.preferences.windowPreferencesSaveState()).toBe("saved"));
    run = await computer.start();
    expect(currentSetup()).toEqual(chosen);
  });
});

test("an earlier deployment has its own look when it is opened again", async () => {
  const fontSizePx = enlargeCaptions();
  const { packageId, source } = run.show.activePackage?.verified.manifest ?? {};
  if (!packageId || !source) throw new Error("No show is open.");
  const jobId = "0c6b3d1e-55aa-4e0b-9d52-7f7a3c1b2d4e";
  const redeployed = { source: { ...source, revisionId: "revision-2", jobId } };
  run.synced.activatePackage(
    await run.download(computer.station.publish("hamlet", { revision: 2 }, redeployed)),
  );
  // The second deployment inherited the size of the first, so it is made larger here. If both
  // shared their settings, the last check would find a size that is 4 px too large.
  enlargeCaptions();
  await restoreCachedPackage(run.show, { packageId });
  expect(captionSize()).toBe(fontSizePx);
});

test("no package is stored if the open show's look can't be saved", async () => {
  // A file in the place of the settings folder makes saving fail.
  await writeFile(path.join(folder, "projection-presets-v1"), "");
  // Gives the save before the import something to write.
  enlargeCaptions();
  await expect(run.download(computer.station.publish("macbeth"))).rejects.toThrow(
    "Projection settings could not be saved before Sync.",
  );
  // Only the show from the setup is stored, because the failed save stops the import before it
  // begins.
  expect(await run.store.listCached()).toHaveLength(1);
});

test("a live show continues at the same line after a correction of its script", async () => {
  const { show, access, act, synced, store } = run;
  // On a failing disk, the latest cue may only be in the library.
  const noteCue = vi.spyOn(store, "noteRecoveryState").mockReturnValue();
  const fontSizePx = enlargeCaptions();
  await access.unlock(PASSWORD);
  await act({ type: "go_live", audience: "local" });
  await act({ type: "set_skip_stage_directions", active: false });
  await act({ type: "jump", sequence: 5 });

  // Without the first line, all other lines move up by one.
  const withoutFirst = { lines: sampleShow().lines.slice(1) };
  const corrected = computer.station.publish("hamlet", { revision: 2 }, withoutFirst);
  const imported = await run.download(corrected, { preserveActiveRuntimeState: true });
  // Cue 5 becomes 4, because one line before it is gone.
  expect(imported.recoveryState.activeCue).toBe(4);
  // From here on the store records cues again, so the position after the correction can survive
  // the restart.
  noteCue.mockRestore();
  synced.correctScript(imported);

  expect(show).toMatchObject({ showLive: true, activePackage: imported });
  // The correction doesn't require a second unlock.
  expect(access.allowsLocal()).toBe(true);
  expect(show.projectionState.localProjectionIndex).toBe(4);
  // Steps from 4 to 5. If the intended cue had stayed at 5 during the correction, this would not
  // end at 5.
  await act({ type: "next" });
  expect(show.projectionState.localProjectionIndex).toBe(5);

  await show.projectionAutoSave.flush();
  await show.recoveryWriter.flush();
  run = await computer.start();
  expect(run.show.projectionState.localProjectionIndex).toBe(5);
  expect(captionSize()).toBe(fontSizePx);
});

test("a correction can add a language to a live show, whose outputs only get its looks after the end", async () => {
  const { show, access, act, synced } = run;
  const outputIds = ["main", "screen-b", "screen-c"] as const;
  const looks = () => outputIds.map((outputId) => show.projectionSettings.resolve(outputId));
  const drawn = () => configuredOutputModels(show).map(({ enabled, model }) => [enabled, model.visual]);
  enlargeCaptions();
  await access.unlock(PASSWORD);
  await act({ type: "go_live", audience: "local" });
  // Taken while live, with one customized output and two that still have the look of the package.
  const before = { looks: looks(), drawn: drawn() };

  const { lines, languages, profiles } = sampleShow();
  const corrected = computer.station.publish(
    "hamlet",
    { revision: 2 },
    {
      languages: [...languages, "fr"],
      lines: lines.map((line) => ({ ...line, texts: { ...line.texts, fr: "Qui est là ?" } })),
      profiles: profiles.map(({ preset, setup }) => ({
        preset: { ...preset, textColor: "#ff0000", maxWidthPercent: 50 },
        setup: { ...setup, screenCount: "1" },
      })),
    },
  );
  synced.correctScript(await run.download(corrected, { preserveActiveRuntimeState: true }));
  // The new colour, width and screen count must not reach the audience yet, neither in the
  // settings nor in what is drawn.
  expect({ looks: looks(), drawn: drawn() }).toEqual(before);

  const [, balcony] = before.looks;
  if (!balcony) throw new Error("The show has no second output.");
  const french = { ...balcony, preset: { ...balcony.preset, language: "fr" } };
  // The update is accepted although French only exists in the corrected package, so its languages
  // are already in force during the live show.
  expect(show.projectionSettings.update("screen-b", french)).toEqual({ ok: true, changed: true });
  expect(looks()[2]).toEqual(before.looks[2]);
  await act({ type: "end_show" });
  await show.projectionAutoSave.flush();
  // The operator has only changed the first two.
  const after = [before.looks[0], french, show.projectionSettings.baseline("screen-c")];
  // Makes sure that the baseline is that of the corrected package, not of the earlier one.
  expect(after[2]?.preset.textColor).toBe("#ff0000");
  expect(looks()).toEqual(after);
  run = await computer.start();
  expect(outputIds.map((outputId) => run.show.projectionSettings.resolve(outputId))).toEqual(after);
});

describe("an output that the next package no longer uses", () => {
  const forOneScreen = () => ({
    profiles: sampleShow().profiles.map(({ preset, setup }) => ({
      preset,
      setup: { ...setup, screenCount: "1" as const },
    })),
  });
  const openTwoOutputs = () => {
    run.windows.openNamedProjection("main", "1");
    run.windows.openNamedProjection("screen-b", "2");
  };
  // Filters the open outputs and takes their ids in one pass.
  const openOutputs = () =>
    run.windows.getProjectionState().outputs.flatMap(({ open, outputId }) => (open ? [outputId] : []));

  test.each([true, false])(
    "closes after a correction, but not during a live show (live: %s)",
    async (isLive) => {
      await run.access.unlock(PASSWORD);
      if (isLive) await run.act({ type: "go_live", audience: "local" });
      openTwoOutputs();
      const corrected = computer.station.publish("hamlet", { revision: 2 }, forOneScreen());
      run.synced.correctScript(await run.download(corrected, { preserveActiveRuntimeState: true }));
      // A correction leaves unused outputs open while live, and ending the show then closes them.
      // Without a live show, the second output closes at once.
      expect(openOutputs()).toEqual(isLive ? ["main", "screen-b"] : ["main"]);
      await run.act({ type: "end_show" });
      expect(openOutputs()).toEqual(["main"]);
    },
  );

  test("leaves no black display behind", async () => {
    openTwoOutputs();
    run.shell.displays.unplug(2);
    run.windows.closeProjection("main");
    run.synced.activatePackage(await run.download(computer.station.publish("macbeth", {}, forOneScreen())));
    // The second output was on display 2, which has been unplugged. It must still be released,
    // because the new show uses one screen only.
    expect(run.shell.windows.releasedDisplays).toEqual([2]);
  });
});

test("the script of another show isn't accepted as a correction", async () => {
  const other = computer.station.publish("macbeth");
  // The flag marks the download as a correction. The content comparison finds no match with the
  // open show, so the import fails before anything is stored.
  await expect(run.download(other, { preserveActiveRuntimeState: true })).rejects.toThrow(
    "Saved projection settings can only carry across a verified update to the same show.",
  );
  expect(await run.store.listCached()).toHaveLength(1);
});
