/*
 * Changes the projector settings in the running program and judges the result by screenshots of
 * its three outputs, not by stored values. A picture counts as settled once two rounds of
 * screenshots in a row are equal. The tests share one program and run in order: the second
 * restarts it with the look that the first one imported, and the third blocks the place where
 * presets are saved.
 */
import { mkdtemp, rename, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { DISPLAY_SIZE } from "../desktop/virtual-desktop";
import { captionsOnOutputs, outputPages } from "./captions-on";
import type { RunningProgram } from "./running-program";
import { openConsole, openOutputs, openProjectorSettings, startSampleShow } from "./running-sample-show";

const patience = { timeout: 10_000 };

let program: RunningProgram;
let controller: Page;
let folder: string;

beforeAll(async () => {
  folder = await mkdtemp(path.join(tmpdir(), "presets-"));
  // Replaces the file dialog. The operator always chooses the same file.
  await writeFile(`${folder}/zenity`, `#!/bin/sh\necho "${folder}/look.json"\n`, { mode: 0o755 });
  // Must happen before the program starts, because it gets a copy of this environment. The folder
  // comes first, so that its `zenity` is found before an installed one.
  process.env.PATH = `${folder}:${process.env.PATH}`;
  await start();
});
afterAll(async () => {
  await program.remove();
  await rm(folder, { recursive: true });
});

/**
 * Reassigns `program` and `controller`. The helpers below read these variables on each call, so
 * they work with the new page after a restart.
 */
async function start(userDataFolder?: string): Promise<void> {
  program = await startSampleShow(userDataFolder);
  controller = await program.page("controller");
  // After a restart, the console opens automatically.
  if (!userDataFolder) await openConsole(controller);
  await openOutputs(controller);
  await openProjectorSettings(controller);
  await button("Longest sentence").click();
  // The page must be loaded first, otherwise it would miss the key.
  await vi.waitFor(async () => {
    expect(Object.keys(await captionsOnOutputs(controller))).toHaveLength(3);
  }, patience);
  // F11 is pressed on the first start only. After a restart, the outputs must reach the full
  // display width by themselves, or the wait below fails.
  if (!userDataFolder) for (const page of outputPages(controller)) await page.keyboard.press("F11");
  await vi.waitFor(async () => {
    const widths = await Promise.all(outputPages(controller).map((page) => page.evaluate(() => innerWidth)));
    expect(widths).toEqual(Array(3).fill(DISPLAY_SIZE.width));
  }, patience);
}

const button = (name: string) => controller.getByRole("button", { name, exact: true });
/**
 * Searches only the news area, because the button that causes the news has the same text.
 */
const says = (news: string) =>
  controller.locator(".settings-news").getByText(news, { exact: true }).waitFor();

/** Returns a screenshot of each output. */
async function pictures(): Promise<readonly string[]> {
  const shots = await Promise.all(outputPages(controller).map((page) => page.screenshot()));
  // The pages may be listed in another order after a restart. Sorting makes the comparison
  // independent of it, so an index doesn't tell which output a picture belongs to.
  return shots.map((shot) => shot.toString("base64")).sort();
}

async function settledPictures(): Promise<readonly string[]> {
  let last = await pictures();
  await expect
    .poll(async () => {
      const before = last;
      last = await pictures();
      return last.join() === before.join();
    }, patience)
    .toBe(true);
  return last;
}

test("an exported preset can be imported after restoring the original one, with exactly the same picture", async () => {
  const asPublished = await settledPictures();
  await controller.getByLabel("Font family").selectOption({ label: "System serif" });
  await button("Bottom").click();
  await button("Move subtitles up").click();
  await controller.getByText("Advanced settings").click();
  await button("Text color #ffffff").click();
  await button("Text color #f8e9a1").click();
  // Waits for the first visible change. Otherwise `settledPictures` could find two equal rounds
  // before the edits have reached the outputs.
  await expect.poll(pictures, patience).not.toEqual(asPublished);
  const ours = await settledPictures();
  // Only one output may change. If the original pictures are a, b and c, the new ones are a2, b
  // and c, which makes 4 different ones. A second changed output would make 5.
  expect(new Set([...ours, ...asPublished]).size).toBe(4);

  await button("Download Preset").click();
  await says("Download Preset");
  await button("Restore Show Preset").click();
  await says("Restore Show Preset");
  await expect.poll(pictures, patience).toEqual(asPublished);
  await button("Upload Preset").click();
  await says("Upload Preset");
  await expect.poll(pictures, patience).toEqual(ours);
});

test("saved settings result in the same picture after a restart", async () => {
  const before = await settledPictures();
  await button("Save & Back to Console").click();
  // The console appears after saving. `kill` sends SIGKILL by default, so the program couldn't
  // finish saving later.
  await controller.locator("#next-cue").waitFor();
  await program.kill();
  await start(program.userDataFolder);
  await expect.poll(pictures, patience).toEqual(before);
});

test("if nothing can be saved, the editor stays open with a message, and the operator can still leave", async () => {
  const presets = path.join(program.userDataFolder, "projection-presets-v1");
  await rename(presets, `${presets}-away`);
  // An empty file now has this name, so the program can't use a folder there. This isn't undone,
  // so a test added below would start in the same state.
  await writeFile(presets, "");
  await button("Top").click();
  await button("Save & Back to Console").click();
  await controller.getByText("Settings were not saved.").waitFor();
  await controller.locator("#action-error").getByText("DODAZEZEV_SETTINGS_SAVE").waitFor();
  await button("Back without saving").click();
  await controller.locator("#next-cue").waitFor();
});
