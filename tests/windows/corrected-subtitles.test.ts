/*
 * Checks that a corrected line reaches the stage and the phones together, in the middle of a show
 * and despite slow, silent or killed updates. Before each test a new show is published, synced and
 * opened, so its content revision 1 holds the uncorrected text. A test then proposes or publishes
 * a correction, applies it on the console and compares the texts on the stage with those of every
 * target. Faults in the cloud stretch single steps, so that a test can act while they last.
 */
import { readFile } from "node:fs/promises";
import path from "node:path";
import { beforeEach, expect, test } from "vitest";
import { SUBTITLE_RECEIPT_FILE } from "../../src/main/control/subtitle-updates/subtitle-receipt";
import type { PublishedShow } from "../../tools/practice-cloud/published-show";
import type { ShowChannel } from "../../tools/practice-cloud/show-channel";
import { SAMPLE_SHOW_PASSWORD } from "../../tools/sample-show/offline-verifier";
import { outputPages } from "./captions-on";
import { type ProgramWithCloud, patience } from "./program-with-cloud";
import { eventually } from "./running-program";
import { closeOutputs, openOutputs } from "./running-sample-show";
import { publishNewShow, shareProgramWithCloud } from "./share-program-with-cloud";

const NEW = "Will you have me?";
/** Index of the first spoken line. */
const CUE = 1;

let running: ProgramWithCloud;
let show: PublishedShow;

shareProgramWithCloud({ shows: [] }, async (started) => {
  running = started;
  await running.signIn();
});
beforeEach(async () => {
  // The previous test may have left its show open, and the list of shows is needed for the next
  // clicks.
  await running.leaveShow();
  show = publishNewShow(running.cloud);
  await click("Refresh projects");
  await click(`Sync to this PC ${show.newest.title}`);
  await openConsole();
});

/**
 * Plain strings must match the whole name. Otherwise "Intermission" would also find "End
 * intermission", because Playwright then looks for a part of the name and ignores case.
 */
const click = (name: string | RegExp) =>
  running.controller
    .getByRole("button", { name, exact: typeof name === "string" })
    .first()
    .click();

/**
 * A function, because `show` is another one in each test.
 */
const wayIn = () =>
  running.controller.getByRole("button", { name: `Open Live Console ${show.newest.title}` });

async function openConsole(): Promise<void> {
  await wayIn().click();
  await running.enterPassword();
  await running.untilPhonesAre("connected");
}

/** Opens the console. New corrections close the password dialog, so the operator may have to start again. */
async function openConsoleAmongNews(): Promise<void> {
  const { controller } = running;
  const password = controller.locator("#doz-unlock-password");
  const soon = { timeout: 3000 };
  await eventually("the live console", async () => {
    if (await controller.locator("#next-cue").isVisible()) return true;
    // The short limits end a step whose dialog has just been closed by a correction, so that the
    // next round can start over.
    if (!(await password.isVisible())) await wayIn().click(soon);
    await password.fill(SAMPLE_SHOW_PASSWORD, soon);
    await password.press("Enter", soon);
    await password.waitFor({ state: "hidden" });
    // Closing the dialog doesn't prove that the password was accepted. The next round looks for
    // the console itself.
    return null;
  });
  await running.untilPhonesAre("connected");
}

/** Waits for the output with the English captions. The pages of the outputs appear in any order. */
const englishOutput = () =>
  eventually("the English output", async () => {
    for (const page of outputPages(running.controller)) {
      if (await page.locator(".projectionV1Content:lang(en)").isVisible()) return page;
    }
    return null;
  });

/** Returns the latest show channel of each target. */
const channels = () => running.cloud.targets.map((target) => target.at(-1) as ShowChannel);
/**
 * Revision 1 is the text before any correction, however many have followed.
 */
const old = () => show.contentOf(1).lines[CUE]?.texts.en ?? "";

/** Returns the text of the cue on this computer and on the phones of each target. */
async function textsEverywhere(): Promise<readonly (string | undefined)[]> {
  // The function runs in the console's page and can't see this file's constants, so the index is
  // passed in. An empty search with offset 1 and limit 1 returns just the line with index 1.
  const stage = await running.controller.evaluate(async (offset) => {
    const found = await globalThis.lanternquillDodazezev?.searchCues("", { offset, limit: 1 });
    return found?.ok ? found.results[0]?.text : undefined;
  }, CUE);
  // The phones' text follows from the content revision that each target's channel currently has.
  const phones = channels().map(({ contentRevision }) => show.contentOf(contentRevision));
  return [stage, ...phones.map(({ lines }) => lines[CUE]?.texts.en)];
}

/** Returns the saved record of the attempt in progress, as a restart after a crash would find it. */
async function receipt(): Promise<{ readonly phase?: string; readonly packageRevision?: string }> {
  const file = path.join(running.userDataFolder, SUBTITLE_RECEIPT_FILE);
  // A missing file gives an empty record, which the tests take as "no attempt in progress". A file
  // that exists but isn't valid JSON still fails, because the second handler doesn't cover
  // JSON.parse.
  return readFile(file, "utf8").then(JSON.parse, () => ({}));
}

test("a line that is corrected during the first act appears on stage and phones after the intermission", async () => {
  const { controller } = running;
  await openOutputs(controller);
  const phone = channels()[0]?.openPhone("en");
  await click("Go Live");
  const projection = await englishOutput();
  await click("Next");
  await projection.getByText(old()).waitFor();
  show.propose({ cueIndex: CUE, texts: { en: NEW } });
  await click("Update subtitles");
  // During the act the update can be looked at but not applied.
  expect(await controller.getByRole("button", { name: "Apply update" }).isDisabled()).toBe(true);
  await click("Cancel");

  await click("Intermission");
  await expect.poll(() => phone?.shown.at(-1), patience).toBe("Intermission");
  await click("Update subtitles");
  await click("Apply update");
  await controller.getByText("Subtitles updated.").waitFor();
  // Four texts: the stage and one for each of the three targets.
  expect(await textsEverywhere()).toEqual(Array(4).fill(NEW));
  // The update itself must not push the new line to the phones before the intermission ends.
  expect(phone?.shown.at(-1)).toBe("Intermission");
  // The current cue hasn't changed.
  await projection.getByText(NEW).waitFor();
  await click("Intermission");
  await click("End intermission");
  await expect.poll(() => phone?.shown.at(-1), patience).toContain(NEW);
  await click("Next");
  // One step leads from index 1 to index 3 in this show, hence CUE + 2.
  await expect.poll(() => phone?.shown.at(-1), patience).toContain(show.newest.lines[CUE + 2]?.texts.en);
  await closeOutputs(controller);
});

test("a blackout is possible during a slow update", async () => {
  const { controller } = running;
  await openOutputs(controller);
  await click("Go Live");
  const projection = await englishOutput();
  await click("Next");
  await projection.getByText(old()).waitFor();
  show.propose({ cueIndex: CUE, texts: { en: NEW } });
  await click("Intermission");
  // Slows down one download by three seconds. The blackout has to take effect within that time.
  running.cloud.faults.break("package_download", { delayMs: 3000, times: 1 });
  await click("Update subtitles");
  await click("Apply update");
  await controller.getByRole("alertdialog").getByText("Updating subtitles…").waitFor();
  await click("Blackout");
  // The old text disappears because of the blackout, not because of the update, which is still
  // downloading.
  await projection.getByText(old()).waitFor({ state: "hidden" });
  await controller.getByText("Subtitles updated.").waitFor();
  await controller.keyboard.press("Space");
  await projection.getByText(NEW).waitFor();
  await closeOutputs(controller);
});

test("the keys move the show while a region doesn't answer, and after the update has failed", async () => {
  const { controller } = running;
  await openOutputs(controller);
  await click("Go Live");
  const projection = await englishOutput();
  const expectNextLine = async (cueIndex: number) => {
    await controller.keyboard.press("ArrowRight");
    const text = show.newest.lines[cueIndex]?.texts.en ?? "";
    // A key that had to wait for the unanswered update would miss this limit.
    await projection.getByText(text).waitFor({ timeout: 2000 });
  };
  await expectNextLine(CUE);
  show.propose({ cueIndex: CUE, texts: { en: NEW } });
  await click("Intermission");
  // Without a reply the update stays in progress until the faults are mended below.
  running.cloud.faults.break("subtitle_activation", { neverReplies: true });
  await click("Update subtitles");
  await click("Apply update");
  const dialog = controller.getByRole("alertdialog");
  await dialog.getByText("Updating subtitles…").waitFor();
  await expectNextLine(CUE + 2);
  running.cloud.faults.mendAll();
  await dialog.getByText("Unable to check for updates.").waitFor();
  await expectNextLine(CUE + 3);
  await closeOutputs(controller);
});

test("a correction that the phones already have is installed, and the selected cue stays", async () => {
  const chosen = running.controller.locator(".lnq-operator-transport__line strong");
  await click("Next");
  // Waits until the selection has moved from 1. Read too early, `before` would hold the old
  // selection, and the comparison at the end would mean nothing.
  await expect.poll(() => chosen.innerText(), patience).not.toBe("1");
  const before = await chosen.innerText();
  // Published rather than proposed, so the phones have the text before the operator applies
  // anything.
  running.cloud.publish(show, { cueIndex: CUE, texts: { en: NEW } });
  await click("Update subtitles");
  await click("Apply update");
  await running.controller.getByText("Subtitles updated.").waitFor();
  await expect.poll(textsEverywhere, patience).toEqual(Array(4).fill(NEW));
  await running.controller.getByRole("button", { name: "Update subtitles" }).waitFor({ state: "detached" });
  // No dialog may cover the console, because it would block the keys of the show.
  await running.controller.locator("dialog[open]").waitFor({ state: "hidden" });
  expect(await chosen.innerText()).toBe(before);
});

test.each([
  { name: "before the new text was downloaded", phase: "pending", isFetched: false },
  { name: "while the phones switch to it", phase: "pending", isFetched: true },
  { name: "when the phones have it and the stage doesn't", phase: "activated", isFetched: true },
])(
  "after a kill $name, the same text appears everywhere",
  async ({ phase, isFetched }) => {
    const { faults } = running.cloud;
    // Each fault delays one step.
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
          // The record has a package revision once the new text is fetched. For the first case,
          // the phase must be "pending" and the revision absent.
          return left.phase === phase && (left.packageRevision !== undefined) === isFetched;
        },
        { ...patience, interval: 5 },
      )
      .toBe(true);
    // Killed while the faults still hold the step back. Mending them first could let the update
    // finish.
    await running.program.kill();
    faults.mend("subtitle_activation");
    faults.mend("package_download");
    faults.mend("command");

    await running.restart();
    await running.expectAccount("connected");
    await click("Back to shows");
    await openConsoleAmongNews();
    // After each failure, the program waits longer before it tries again.
    await expect.poll(receipt, { timeout: 90_000 }).toEqual({});
    const texts = await textsEverywhere();
    // Either text is fine as long as it is the same everywhere. Only when the phones had already
    // switched must it be the new one, because going back would change what the audience has seen.
    expect(new Set(texts).size).toBe(1);
    if (phase === "activated") expect(texts).toContain(NEW);
  },
  150_000,
);
