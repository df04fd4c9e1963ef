/*
 * Sends a show to the simulated QLab, then runs the commands of its Script cues as a GO would, and
 * checks which caption the projection shows. The tests depend on their order: the blackout must
 * leave the caption of the first test in place, and the last test uses the program that was
 * restarted in the third.
 */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { goLive, projectionPages } from "../../tools/bench/live-show.bench";
import { sampleShow } from "../../tools/sample-show/sample-show";
import { fireBridgeScript } from "../builders/fire-bridge-script";
import { computerWithQlab, sendAllCaptions } from "./running-beside-qlab";
import type { RunningProgram } from "./running-program";

// A GO of the sound operator controls the running program through the shell command in the Script cue.

const show = sampleShow();
/** Indexes of the lines for the audience. */
const spoken = show.lines.flatMap(({ kind }, index) => (kind === "dialogue" ? [index] : []));
const [first = 0, second = 0, third = 0] = spoken.slice(2);
const patience = { timeout: 15_000 };

let computer: Awaited<ReturnType<typeof computerWithQlab>>;
let program: RunningProgram;
let controller: Page;

beforeAll(async () => {
  computer = await computerWithQlab(show);
  program = await computer.start();
  controller = await program.page("controller");
  // Later calls of `go` need the Script cues that this creates.
  expect(await sendAllCaptions(controller)).toMatchObject({ code: "ok" });
});
afterAll(async () => {
  await program.remove();
  await computer.close();
});

const input = () =>
  controller.evaluate(async () => (await globalThis.lanternquillDodazezev?.qlab.getSnapshot())?.input);

const go = (cue: number) => {
  const { bridgePort: port, temporaryFolder } = computer;
  // All captions were sent in the order of the show, so the index of a line is also the index of
  // its script.
  return fireBridgeScript(computer.scripts()[cue] ?? "", { temporaryFolder, port });
};

async function expectCaption(cue: number): Promise<void> {
  // The pages are looked up on each call, because a restart replaces them.
  const [stage] = await projectionPages(program);
  await stage?.getByText(show.lines[cue]?.texts.en ?? "").waitFor(patience);
}

test("a GO changes the caption that the audience sees", async () => {
  await goLive(controller);
  // A GO only counts while the input is armed, which may happen a moment after the show goes live.
  await expect.poll(input, patience).toMatchObject({ armed: true });
  await go(second);
  await expectCaption(second);
  // Goes back to an earlier line, so a GO selects its own caption and doesn't just advance by one.
  await go(first);
  await expectCaption(first);
  // The label counts from 1: index 3 is "Cue 4".
  expect(await input()).toMatchObject({ lastInput: { label: `Cue ${first + 1}`, result: "applied" } });
});

test("a GO during a blackout changes nothing", async () => {
  await controller.evaluate(() =>
    globalThis.lanternquillDodazezev?.applyOperatorAction({ type: "blackout" }),
  );
  await go(second);
  // The first GO has been handled by the time the second one is answered.
  await go(second);
  const projection = await controller.evaluate(
    async () => (await globalThis.lanternquillDodazezev?.getSnapshot())?.projection,
  );
  // `first` is still the current line from the previous test. Both GOs asked for `second`, so an
  // applied one would show here.
  expect(projection?.cueContext.currentIndex).toBe(first);
});

test("after a kill in mid-show, the restarted program continues with QLab", async () => {
  const { userDataFolder } = program;
  await program.kill();
  // The same computer keeps its cues and its port, so the old scripts must reach the new program
  // without being sent again.
  program = await computer.start(userDataFolder);
  controller = await program.page("controller");
  await goLive(controller);
  await expect.poll(input, patience).toMatchObject({ armed: true, receiverOwner: "dodazezev" });
  // This line hasn't been shown before, so the caption can't be a remainder from before the kill.
  await go(third);
  await expectCaption(third);
});

test("the operator takes control from QLab and gives it back", async () => {
  await controller.getByRole("button", { name: "Open QLab control" }).click();
  await controller.getByText("The App follows QLab GO").waitFor(patience);
  const refusal = controller.locator("#action-error", { hasText: "QLab is running the show." });
  // While QLab leads, choosing a cue by hand must be refused with a message.
  await controller.locator(".cue-timeline-entry").first().click();
  await refusal.waitFor(patience);
  await controller.getByRole("button", { name: "Switch to manual" }).click();
  await controller.getByText("Manual: QLab GO does not move the phones.").waitFor(patience);
  // Switching to manual also removes the old refusal, before the next command is given.
  await refusal.waitFor({ state: "detached" });
  await controller.locator("#next-cue").click();
  await controller.getByRole("button", { name: "Follow QLab again" }).click();
  await controller.getByText("The App follows QLab GO").waitFor(patience);
  await go(first);
  await expectCaption(first);
  await controller.getByText(`Last GO: ${first + 1}`).waitFor(patience);
});
