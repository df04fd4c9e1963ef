import { execFile } from "node:child_process";
import { promisify } from "node:util";
import { beforeEach, expect, test } from "vitest";
import type { Phone } from "../../tools/practice-cloud/phone";
import type { PublishedShow } from "../../tools/practice-cloud/published-show";
import type { ShowDescription } from "../../tools/sample-show/make-show-package";
import { sampleShow } from "../../tools/sample-show/sample-show";
import { type ProgramWithCloud, patience } from "./program-with-cloud";
import { publishNewShow, shareProgramWithCloud } from "./share-program-with-cloud";

const run = promisify(execFile);
const [firstLine] = sampleShow()
  .lines.filter(({ kind }) => kind !== "stage_direction")
  .map(({ texts }) => texts.en);

let running: ProgramWithCloud;
let published: PublishedShow;
let show: ShowDescription;
let phone: Phone;

shareProgramWithCloud({ shows: [], targetCount: 2 }, async (started) => {
  running = started;
  await running.signIn();
});
beforeEach(async () => {
  await running.leaveShow();
  published = publishNewShow(running.cloud);
  show = published.newest;
  phone = running.cloud.targets[0]?.at(-1)?.openPhone("en") as Phone;
  await click("Refresh projects");
  await click(`Sync to this PC ${show.title}`);
  await button(`Open Live Console ${show.title}`).waitFor();
});

const button = (name: string) => running.controller.getByRole("button", { name, exact: true });
const click = (name: string) => button(name).click();

/** The connection between this computer and the cloud. */
const connection = {
  cut: () => {
    const { faults, targets } = running.cloud;
    for (const endpoint of CONNECTION_ENDPOINTS) faults.break(endpoint, { losesReply: true, status: 503 });
    for (const channel of targets.flat()) channel.dropStreams();
  },
  mend: () => {
    for (const endpoint of CONNECTION_ENDPOINTS) running.cloud.faults.mend(endpoint);
  },
};
const CONNECTION_ENDPOINTS = [
  "token_refresh",
  "package_list",
  "lease_admission",
  "lease_renewal",
  "lease_activation",
  "command",
  "event_stream",
] as const;

async function unlock(): Promise<void> {
  await click(`Open Live Console ${show.title}`);
  await running.enterPassword();
  await running.controller.locator("#next-cue").waitFor();
}

test("a show that was unlocked offline connects to its phones when the network returns, without another question", async () => {
  connection.cut();
  await unlock();
  await running.untilPhonesAre("offline");
  connection.mend();
  await running.untilPhonesAre("connected");
  await click("Go Live");
  await button("End Show").waitFor();
  await expect.poll(() => phone.shown.at(-1), patience).toBe(firstLine);
});

test("a password that the cloud refuses late locks the show again, and the operator reads why", async () => {
  published.password = "changed in the cloud";
  running.cloud.faults.break("lease_admission", { delayMs: 3000, times: 1 });
  await unlock();
  await running.controller.getByText("The DOZ password was not accepted.").waitFor();
  await running.enterPassword();
  await running.controller.getByText("The DOZ password was not accepted.").waitFor();
  expect((await running.snapshot())?.dozAccess).toBe("locked");
});

test("phones that another station controls are only taken over after a confirmation", async () => {
  const holder = () => running.cloud.leases.current(published.scope)?.deviceId;
  const OTHER = "projector-of-another-operator";
  connection.cut();
  await unlock();
  running.cloud.takeOver(published);
  connection.mend();
  // The station tries to take the phones back automatically, and learns that another one controls them.
  await running.untilPhonesAre("replaced");
  expect(holder()).toBe(OTHER);

  await running.controller.locator("#phone-control-status").click();
  await click("Connect audience service");
  await running.controller.getByText("may replace its current cloud operator").waitFor();
  expect(holder()).toBe(OTHER);
  await running.enterPassword();
  await running.untilPhonesAre("connected");
  expect(holder()).not.toBe(OTHER);
});

test("after a crash in mid-show the cues work immediately, and the password reconnects the phones", async () => {
  /** Waits until the projection and the phone show the same line, after the cue `after`. Returns its index. */
  const expectInStep = async (after = -1): Promise<number> => {
    const shown = async () => (await running.snapshot())?.projection.cueContext?.current;
    const isInStep = async () => {
      const { index = -1, text } = (await shown()) ?? {};
      return index > after && text === phone.shown.at(-1);
    };
    await expect.poll(isInStep, patience).toBe(true);
    return (await shown())?.index ?? -1;
  };
  await unlock();
  await click("Go Live");
  await button("End Show").waitFor();
  const first = await expectInStep();
  await running.controller.keyboard.press("ArrowRight");
  await expectInStep(first);
  await running.restart();
  await running.expectAccount("connected");
  await click("Go Live");
  await running.enterPassword();
  await button("End Show").waitFor();
  await running.untilPhonesAre("connected");
  const resumed = await expectInStep();
  await running.controller.keyboard.press("ArrowRight");
  await expectInStep(resumed);
});

/** Returns the visible texts of the dialog. Disabled controls are in brackets. */
const readDialog = () =>
  running.controller.evaluate(() =>
    [...document.querySelectorAll<HTMLElement>("#doz-unlock-dialog :is(h2, p, label, input, button)")]
      .filter((element) => element.checkVisibility())
      .map((element) => {
        const text = element instanceof HTMLInputElement ? "…" : element.textContent;
        return element.matches(":disabled") ? `[${text}]` : text;
      })
      .filter((text) => text !== ""),
  );

test("the dialog only offers the choices that are possible", async () => {
  const QUESTION = "Unlocking DOZ takes control of this show and may replace its current cloud operator.";
  const CONNECT =
    "Connect the audience service before starting, or start on this PC only. Phones will not follow in local-only mode.";
  const [TITLE, LOCAL] = ["Start performance", "Start on this PC only"];
  const expectDialog = (...shown: readonly string[]) => expect.poll(readDialog, patience).toEqual(shown);
  const { faults } = running.cloud;

  await click(`Open Live Console ${show.title}`);
  const unlocking = ["Enter DOZ password", QUESTION, "DOZ password"];
  await expectDialog(...unlocking, "…", "Cancel", "Unlock DOZ");
  faults.break("lease_admission", { delayMs: 1000, times: 1 });
  await running.enterPassword();
  await expectDialog(...unlocking, "[…]", "Cancel", "[Connecting…]");
  await running.untilPhonesAre("connected");
  await expectDialog();

  // The password isn't saved, so it is missing after a restart.
  await running.restart();
  await running.expectAccount("connected");
  await click("Go Live");
  const connecting = [TITLE, `${CONNECT} ${QUESTION}`, "DOZ password"];
  await expectDialog(...connecting, "…", "Cancel", LOCAL, "Connect and start");
  await click("Connect and start");
  const error = "Enter the DOZ password to continue.";
  await expectDialog(...connecting, "…", error, "Cancel", LOCAL, "Connect and start");

  // The lease exists, but the phones' current state isn't known yet.
  const startElsewhere = (own: { readonly targets: readonly string[] }) => ({
    ...own,
    targets: own.targets.toReversed(),
  });
  faults.break("lease_admission", { json: startElsewhere, times: 1 });
  faults.break("event_stream", { delayMs: 5000 });
  await running.enterPassword();
  await expectDialog(TITLE, `${CONNECT} ${QUESTION}`, "Cancel", LOCAL, "[Connecting…]");
  await click("Cancel");
  await expectDialog();

  faults.break("token_refresh", { status: 503 });
  await running.restart();
  await running.expectAccount("offline");
  await click("Go Live");
  const alone = "The audience service is unavailable. Start on this PC only? Phones will not follow.";
  await expectDialog(TITLE, alone, "Cancel", LOCAL);
  await click(LOCAL);
  await button("End Show").waitFor();
});

test("the audience's link can only be copied after the cloud has confirmed it", async () => {
  const { controller, cloud } = running;
  const link = `https://captions.example.com/${show.source.showId}`;
  await unlock();
  await click("Audience URL & QR code");
  await click("Copy URL");
  await button("Copied").waitFor();
  await controller.locator("#jump-cue").focus();
  await run("xdotool", ["key", "ctrl+v"]);
  await expect.poll(() => controller.locator("#jump-cue").inputValue(), patience).toBe(link);

  await click("Show QR code");
  const code = controller.getByRole("img", { name: "Audience QR code" });
  await code.waitFor();
  cloud.faults.break("package_list", { status: 503 });
  await click("Retry");
  await controller.getByText("Unable to verify the current audience URL.").waitFor();
  expect(await code.isVisible()).toBe(false);
  expect(await button("Copied").isDisabled()).toBe(true);
});
