import { readFile } from "node:fs/promises";
import path from "node:path";
import { afterEach, beforeEach, expect, test } from "vitest";
import { SUBTITLE_RECEIPT_FILE } from "../../src/main/control/subtitle-updates/subtitle-receipt";
import type { PublishedShow } from "../../tools/practice-cloud/published-show";
import { SAMPLE_SHOW_PASSWORD } from "../../tools/sample-show/offline-verifier";
import { ProgramWithCloud, patience } from "./program-with-cloud";
import { openOutputs } from "./running-sample-show";

const NEW = "Will you have me?";
/** The first line that somebody speaks. */
const CUE = 1;

let running: ProgramWithCloud;
let show: PublishedShow;

beforeEach(async () => {
  running = await ProgramWithCloud.start();
  [show] = running.cloud.shows as [PublishedShow];
  await running.signIn();
  await click(/^Sync to this PC/);
  await openConsole();
});
afterEach(() => running.remove());

const click = (name: string | RegExp) =>
  running.controller
    .getByRole("button", { name, exact: typeof name === "string" })
    .first()
    .click();

async function openConsole(): Promise<void> {
  await click(/^Open Live Console/);
  await running.controller.locator("#doz-unlock-password").fill(SAMPLE_SHOW_PASSWORD);
  await running.controller.keyboard.press("Enter");
  await running.controller.getByText("Connected", { exact: true }).waitFor();
}

const old = () => show.contentOf(1).lines[CUE]?.texts.en ?? "";

/** What is to be read at the cue, on this computer and on the phones of each region. */
async function textsEverywhere(): Promise<readonly (string | undefined)[]> {
  const { cloud, controller } = running;
  const stage = await controller.evaluate(async (offset) => {
    const found = await globalThis.lanternquillDodazezev?.searchCues("", { offset, limit: 1 });
    return found?.ok ? found.results[0]?.text : undefined;
  }, CUE);
  const phones = cloud.targets.map(([channel]) => show.contentOf(channel?.contentRevision ?? 0));
  return [stage, ...phones.map(({ lines }) => lines[CUE]?.texts.en)];
}

/** Of the attempt that is under way, as a crash would leave it. */
async function receipt(): Promise<{ readonly phase?: string; readonly packageRevision?: string }> {
  const file = path.join(running.userDataFolder, SUBTITLE_RECEIPT_FILE);
  return readFile(file, "utf8").then(JSON.parse, () => ({}));
}

test("a line that is corrected during the first act is new on stage and phones after the intermission", async () => {
  const { controller, cloud } = running;
  await openOutputs(controller);
  const projection = await running.program.page("projection");
  const phone = cloud.targets[0]?.[0]?.openPhone("en");
  await click("Go Live");
  await click("Next");
  await projection.getByText(old()).waitFor();
  show.propose({ cueIndex: CUE, texts: { en: NEW } });
  await click("Update subtitles");
  expect(await controller.getByRole("button", { name: "Apply update" }).isDisabled()).toBe(true);
  await click("Cancel");

  await click("Intermission");
  await expect.poll(() => phone?.shown.at(-1), patience).toBe("Intermission");
  await click("Update subtitles");
  await click("Apply update");
  await controller.getByText("Subtitles updated.").waitFor();
  expect(await textsEverywhere()).toEqual(Array(4).fill(NEW));
  expect(phone?.shown.at(-1)).toBe("Intermission");
  // Nobody has lost the place.
  await projection.getByText(NEW).waitFor();
  await click("Intermission");
  await click("End intermission");
  await expect.poll(() => phone?.shown.at(-1), patience).toContain(NEW);
  await click("Next");
  await expect.poll(() => phone?.shown.at(-1), patience).toContain(show.newest.lines[CUE + 2]?.texts.en);
});

test("a line that the phones have already is taken in from the same place", async () => {
  running.cloud.publish(show, { cueIndex: CUE, texts: { en: NEW } });
  await click("Update subtitles");
  await click("Apply update");
  await expect.poll(textsEverywhere, patience).toEqual(Array(4).fill(NEW));
  await running.controller.getByRole("button", { name: "Update subtitles" }).waitFor({ state: "detached" });
});

test.each([
  { name: "before the new text was fetched", phase: "pending", isFetched: false },
  { name: "while the phones go over to it", phase: "pending", isFetched: true },
  { name: "when the phones have it and the stage has not", phase: "activated", isFetched: true },
])(
  "killed $name, the program brings all to the same text",
  async ({ phase, isFetched }) => {
    const { faults } = running.cloud;
    // Each of them holds up one step.
    if (isFetched) faults.break("subtitle_activation", { delayMs: 500 });
    else faults.break("package_download", { delayMs: 2000 });
    faults.break("command", { delayMs: 500 });
    show.propose({ cueIndex: CUE, texts: { en: NEW } });
    await click("Update subtitles");
    await click("Apply update");
    await expect
      .poll(
        async () => {
          const left = await receipt();
          return left.phase === phase && (left.packageRevision !== undefined) === isFetched;
        },
        { ...patience, interval: 5 },
      )
      .toBe(true);
    await running.program.kill();
    faults.mend("subtitle_activation");
    faults.mend("package_download");
    faults.mend("command");

    await running.restart();
    await running.expectAccount("connected");
    await click("Back to shows");
    await openConsole();
    // After each failure the program waits longer before it asks again.
    await expect.poll(receipt, { timeout: 90_000 }).toEqual({});
    const texts = await textsEverywhere();
    expect(new Set(texts).size).toBe(1);
    if (phase === "activated") expect(texts).toContain(NEW);
  },
  150_000,
);
