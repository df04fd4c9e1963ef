// @vitest-environment happy-dom
import { beforeEach, expect, test } from "vitest";
import type { DodazezevActionResult } from "../../../common/contract/action-result";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { scriptedBridge } from "../controller-page.test-data";
import { changed, preparedShow } from "../prepared-show.test-data";
import { SettingsFiles, showIdentity } from "./settings-files";
import { SettingsWriter } from "./settings-writer";

const ok: DodazezevActionResult = { ok: true, code: "ok" };

/**
 * The fake bridge reads these variables at each call, so a test can replace the show or the result
 * of a later call after the setup has run.
 */
let shown: DodazezevSnapshot;
let done: string[];
let saving: DodazezevActionResult;
let writing: DodazezevActionResult;
let writer: SettingsWriter;
let files: SettingsFiles;

beforeEach(() => {
  shown = preparedShow();
  done = [];
  saving = ok;
  writing = ok;
  const { bridge } = scriptedBridge({
    getSnapshot: async () => shown,
    updateProjectionSettings: async ({ outputId, preset, setup }) => {
      done.push(`write ${outputId}`);
      // An accepted write ends up in the next snapshot as an unsaved change, which is what `save`
      // looks for. A refused one leaves the snapshot as it was.
      if (writing.ok) {
        const outputs = shown.projection.outputs.map((output) =>
          output.outputId === outputId
            ? { ...output, settings: { ...output.settings, preset, setup, dirty: true } }
            : output,
        );
        shown = changed(shown, { projection: { outputs } });
      }
      return writing;
    },
    saveProjectionSettings: async (outputId) => {
      done.push(`save ${outputId}`);
      // A save clears the mark. Without this, `saveAll` would find an unsaved change left and
      // fail.
      if (saving.ok) {
        const outputs = shown.projection.outputs.map((output) =>
          output.outputId === outputId
            ? { ...output, settings: { ...output.settings, dirty: false } }
            : output,
        );
        shown = changed(shown, { projection: { outputs } });
      }
      return saving;
    },
  });
  writer = new SettingsWriter(bridge);
  writer.sync(shown.projection.outputs);
  // The identity is taken now, so a test that changes the package later makes every check in
  // `files` fail.
  files = new SettingsFiles(bridge, writer, showIdentity(shown));
});

/**
 * Returns the promise of the write, so a test can either wait for it or leave it running.
 */
const widen = () =>
  writer.edit(["main"], ({ preset, setup }) => ({ preset: { ...preset, maxWidthPercent: 61 }, setup }));

test("saves the latest edits after they have been written", async () => {
  // Not awaited on purpose: `saveAll` itself has to wait for the write that is under way before it
  // saves.
  void widen();
  expect(await files.saveAll()).toEqual(ok);
  expect(done.at(0)).toBe("write main");
  expect(done.at(-1)).toBe("save main");
  expect(writer.drafts.size).toBe(0);
});

test("retries a refused edit, and saves nothing while it is refused", async () => {
  writing = { ok: false, code: "not_ready" };
  await widen();
  expect(await files.saveAll()).toMatchObject({ diagnosticCode: "DODAZEZEV_SETTINGS_APPLY_NOT_READY" });
  // The first write is the edit, the second is the retry that `saveAll` makes from the kept draft.
  // No save follows, since the refusal ends the operation.
  expect(done).toEqual(["write main", "write main"]);
  writing = ok;
  expect(await files.saveAll()).toEqual(ok);
  expect(done.at(-1)).toBe("save main");
});

test("does nothing after another show has been opened", async () => {
  await widen();
  // Another revision of the same package already counts as another show.
  shown = changed(shown, { package: { revisionId: "another" } });
  expect(await files.save("main")).toMatchObject({ diagnosticCode: "DODAZEZEV_SETTINGS_SAVE_SHOW_CHANGED" });
  expect(await files.restorePreset("main")).toMatchObject({
    diagnosticCode: "DODAZEZEV_SETTINGS_RESTORE_SHOW_CHANGED",
  });
  // Neither call got as far as the bridge's save or restore; the one entry is the edit made before
  // the change.
  expect(done).toEqual(["write main"]);
});

test("reports a failure to write to the disk", async () => {
  await widen();
  // Set after the edit, so that the write succeeds and the save alone fails. The result must pass
  // through `save` and `saveAll` unchanged, with its own code.
  saving = { ok: false, code: "preset_io_failed", diagnosticCode: "DODAZEZEV_SETTINGS_SAVE_IO_FAILED" };
  expect(await files.saveAll()).toEqual(saving);
});
