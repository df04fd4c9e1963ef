/*
 * Follows shows from the cloud's list to this PC, through download, update, cancellation, refusal
 * and expiry, with the keyboard alone. Most steps go through `press`, which waits for a control,
 * tabs to it and presses Enter, so they also check that the Tab key leads there. The tests share a
 * running program, but before each one the open show is left and two new shows are published, so a
 * test doesn't need the downloads of the previous one. Faults in the cloud bring about the unusual
 * cases.
 */
import { randomUUID } from "node:crypto";
import { beforeEach, expect, test } from "vitest";
import type { PublishedShow } from "../../tools/practice-cloud/published-show";
import { SAMPLE_SHOW_PASSWORD } from "../../tools/sample-show/offline-verifier";
import { sampleShow } from "../../tools/sample-show/sample-show";
import { type ProgramWithCloud, patience } from "./program-with-cloud";
import { publishNewShow, shareProgramWithCloud } from "./share-program-with-cloud";

// The operator only uses the keyboard.

let running: ProgramWithCloud;
let published: PublishedShow;
/** Titles of two shows that have not been downloaded yet. */
let earnest: string;
let husband: string;

shareProgramWithCloud({ shows: [] }, async (started) => {
  running = started;
  await running.signIn(() => press("Sign in to Orrivane Cue"));
});
beforeEach(async () => {
  await running.leaveShow();
  published = publishNewShow(running.cloud);
  earnest = published.newest.title;
  husband = publishNewShow(running.cloud, { ...sampleShow(), title: "An Ideal Husband" }).newest.title;
  await press("Refresh projects");
  await button(`Sync to this PC ${earnest}`).waitFor();
});

const button = (name: string | RegExp) =>
  running.controller.getByRole("button", { name, exact: typeof name === "string" });
/**
 * Prefers the ARIA label to the text, so names passed to `reach` must match the label in full; a
 * control without a label is known by its text.
 */
const focused = () =>
  running.controller.evaluate(() => document.activeElement?.ariaLabel ?? document.activeElement?.textContent);
const key = (name: string) => running.controller.keyboard.press(name);

/** Presses Tab until this control has the focus. */
async function reach(name: string): Promise<void> {
  // The focus is read before Tab is pressed, so a control that already has it takes no step. The
  // error comes after 60 presses.
  for (let step = 0; (await focused()) !== name; step += 1) {
    if (step === 60) throw new Error(`The Tab key does not lead to "${name}".`);
    await key("Tab");
  }
}

async function press(name: string): Promise<void> {
  // `reach` doesn't wait for a control to appear, so one that is still loading could use up its 60
  // steps. Hence the wait comes first.
  await button(name)
    .or(running.controller.getByLabel(name, { exact: true }))
    .filter({ visible: true })
    .first()
    .waitFor();
  await reach(name);
  await key("Enter");
}

async function sync(title: string): Promise<void> {
  await press(`Sync to this PC ${title}`);
  await button(`Open Live Console ${title}`).waitFor();
}

async function openConsole(title: string): Promise<void> {
  await press(`Open Live Console ${title}`);
  // Typing goes to whatever has the focus, so the password field must have it before the first
  // letter.
  await running.controller.locator("#doz-unlock-password:focus").waitFor();
  await running.controller.keyboard.type(SAMPLE_SHOW_PASSWORD);
  await key("Enter");
  await running.controller.locator("#next-cue").waitFor();
}

test("a show is downloaded, opened and updated", async () => {
  await sync(earnest);
  // The button for the download has become the button that opens the show, and keeps the focus.
  await expect.poll(focused).toBe(`Open Live Console ${earnest}`);
  await openConsole(earnest);
  await press("Back to shows");

  published.correct({ cueIndex: 0, texts: { en: "Corrected" } });
  await press("Refresh projects");
  await press(`Review update ${earnest}`);
  await press("Sync and activate");
  await expect
    .poll(async () => (await running.snapshot())?.package?.revisionId, patience)
    .toBe(published.newest.source.revisionId);
  await running.controller.getByText("New finalized revision").waitFor({ state: "detached" });
});

test("updates from the cloud keep an open menu and the focus", async () => {
  await sync(earnest);
  await press(`More actions ${earnest}`);
  await reach("Sync to this PC");
  // The refreshed list has another cue count for the show.
  const renamed = (list: { readonly packages: readonly object[] }) => ({
    ...list,
    packages: list.packages.map((row) => ({ ...row, cueCount: 7 })),
  });
  running.cloud.faults.break("package_list", { json: renamed });
  // Refreshes through the program's interface, because going to the button for it would take the
  // focus away from the menu.
  const refresh = () =>
    running.controller.evaluate(() => globalThis.lanternquillDodazezev?.refreshCloudPackages());
  expect(await refresh()).toMatchObject({ ok: true });
  // The new count proves that the list was drawn again, so the focus is checked after that and not
  // before.
  await running.controller.getByText("7 cues").first().waitFor();
  expect(await focused()).toBe("Sync to this PC");

  // While the list is loading, the button is disabled.
  running.cloud.faults.break("package_list", { delayMs: 1000 });
  // Not awaited yet, so that the test can act during the second in which the list is loading.
  const slow = refresh();
  await expect.poll(() => button("Sync to this PC").isDisabled()).toBe(true);
  // Enter on the disabled button has to leave the menu open and the focus in place.
  await key("Enter");
  await slow;
  await expect.poll(() => button("Sync to this PC").isDisabled()).toBe(false);
  expect(await focused()).toBe("Sync to this PC");
  await key("Escape");
  await button("Edit in Orrivane Cue").waitFor({ state: "hidden" });
  expect(await focused()).toBe(`More actions ${earnest}`);
});

test("a long download shows its progress and can be cancelled", async () => {
  // The fault applies once, so the second download at the end works without mending.
  running.cloud.faults.break("package_download", { hangsInBody: true, times: 1 });
  await press(`Sync to this PC ${earnest}`);
  const progress = running.controller.getByRole("progressbar");
  // A missing attribute becomes `Number(null)`, which is 0, so polling goes on until there is a
  // value above 0.4.
  await expect.poll(() => progress.getAttribute("value").then(Number), patience).toBeGreaterThan(0.4);
  await press(`Cancel ${earnest}`);
  await progress.waitFor({ state: "detached" });
  await expect.poll(focused).toBe(`Sync to this PC ${earnest}`);
  await sync(earnest);
});

test("a manipulated package is refused, and the local copy can still be opened", async () => {
  await sync(earnest);
  // Set after the first download, so that the local copy stays whole and the damage hits the
  // second show.
  running.cloud.faults.break("package_download", { damagesBody: true });
  await press(`Sync to this PC ${husband}`);
  await running.controller
    .getByText(/The downloaded show was rejected.*\nDODAZEZEV_VERIFY · verification/)
    .waitFor();
  await openConsole(earnest);
});

test("a show that is downloaded during a live show is only opened after its end", async () => {
  await sync(earnest);
  await openConsole(earnest);
  await press("Go Live");
  await button("End Show").waitFor();
  await press("Back to shows");
  await press(`Sync to this PC ${husband}`);
  await running.controller.getByText(/^New version downloaded/).waitFor();
  expect(await button(`Open new version ${husband}`).isDisabled()).toBe(true);
  await press("Continue show");
  await press("End Show");
  await press("Back to shows");
  await press(`Open new version ${husband}`);
  await openConsole(husband);
});

test("an expired copy offers a way to a show that can be opened", async () => {
  // The show expires a few seconds from now.
  const short = publishNewShow(running.cloud, sampleShow({ validDays: 15 / 86_400 })).newest;
  // 15 / 86,400 of a day is 15 seconds. The download has to finish within them, and the message
  // about the expired copy can't appear before they are over.
  const { title, source } = short;
  await press("Refresh projects");
  await sync(title);
  await press("Sign out");
  await running.controller.getByText("This PC's copy has expired. Sign in to check").waitFor();

  const prolonged = sampleShow({ revision: 2 });
  const { revisionId } = prolonged.source;
  // Keeps the title and the rest of the source of the expired show but has a revision and a job of
  // its own, so that it is offered as an update of that show and not as another one.
  running.cloud.addShow({ ...prolonged, title, source: { ...source, revisionId, jobId: randomUUID() } });
  await running.signIn(() => press(`Sign in to Orrivane Cue ${title}`));
  await press(`Review update ${title}`);
  await press("Sync and activate");
  await openConsole(title);
});
