import { afterEach, beforeEach, expect, test } from "vitest";
import type { PublishedShow } from "../../tools/practice-cloud/published-show";
import { SAMPLE_SHOW_PASSWORD } from "../../tools/sample-show/offline-verifier";
import { sampleShow } from "../../tools/sample-show/sample-show";
import { ProgramWithCloud, patience } from "./program-with-cloud";

// The operator has no mouse.

const EARNEST = "The Importance of Being Earnest";
const HUSBAND = "An Ideal Husband";

let running: ProgramWithCloud;
let earnest: PublishedShow;

beforeEach(async () => {
  const show = sampleShow();
  const other = sampleShow({ revision: 2 });
  const source = {
    ...other.source,
    showId: "husband",
    projectId: "1c5f6a70-6f5b-4a5e-9a2e-3d1f0b7c8e92",
    jobId: "2d6a7b81-7a6c-4b6f-8b3f-4e2a1c8d9fa3",
  };
  running = await ProgramWithCloud.start({ shows: [show, { ...other, title: HUSBAND, source }] });
  [earnest] = running.cloud.shows as [PublishedShow];
  await running.signIn(() => press("Sign in to Orrivane Cue"));
  await button(`Sync to this PC ${EARNEST}`).waitFor();
});
afterEach(() => running.remove());

const button = (name: string | RegExp) =>
  running.controller.getByRole("button", { name, exact: typeof name === "string" });
const focused = () =>
  running.controller.evaluate(() => document.activeElement?.ariaLabel ?? document.activeElement?.textContent);
const key = (name: string) => running.controller.keyboard.press(name);

/** Goes from control to control until the focus is on this one. */
async function reach(name: string): Promise<void> {
  for (let step = 0; (await focused()) !== name; step += 1) {
    if (step === 60) throw new Error(`The Tab key does not lead to "${name}".`);
    await key("Tab");
  }
}

async function press(name: string): Promise<void> {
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
  await running.controller.locator("#doz-unlock-password:focus").waitFor();
  await running.controller.keyboard.type(SAMPLE_SHOW_PASSWORD);
  await key("Enter");
  await running.controller.locator("#next-cue").waitFor();
}

test("a show is fetched, opened and brought up to date", async () => {
  await sync(EARNEST);
  // The button that fetched it has become the way in, and still has the focus.
  await expect.poll(focused).toBe(`Open Live Console ${EARNEST}`);
  await openConsole(EARNEST);
  await press("Back to shows");

  earnest.correct({ cueIndex: 0, texts: { en: "Corrected" } });
  await press("Refresh projects");
  await press(`Review update ${EARNEST}`);
  await press("Sync and activate");
  await expect
    .poll(async () => (await running.snapshot())?.package?.revisionId, patience)
    .toBe(earnest.newest.source.revisionId);
  await running.controller.getByText("New finalized revision").waitFor({ state: "detached" });
});

test("news from the cloud leaves an open menu and the focus where they are", async () => {
  await sync(EARNEST);
  await press(`More actions ${EARNEST}`);
  await reach("Sync to this PC");
  // Another list arrives, and in it another title.
  const renamed = (list: { readonly packages: readonly object[] }) => ({
    ...list,
    packages: list.packages.map((row) => ({ ...row, cueCount: 7 })),
  });
  running.cloud.faults.break("package_list", { json: renamed });
  const refresh = () =>
    running.controller.evaluate(() => globalThis.lanternquillDodazezev?.refreshCloudPackages());
  expect(await refresh()).toMatchObject({ ok: true });
  await running.controller.getByText("7 cues").first().waitFor();
  expect(await focused()).toBe("Sync to this PC");

  // While a list is on its way, the entry cannot be chosen.
  running.cloud.faults.break("package_list", { delayMs: 1000 });
  const slow = refresh();
  await expect.poll(() => button("Sync to this PC").isDisabled()).toBe(true);
  await key("Enter");
  await slow;
  await expect.poll(() => button("Sync to this PC").isDisabled()).toBe(false);
  expect(await focused()).toBe("Sync to this PC");
  await key("Escape");
  await button("Edit in Orrivane Cue").waitFor({ state: "hidden" });
  expect(await focused()).toBe(`More actions ${EARNEST}`);
});

test("a long download tells how far it is, and can be cancelled", async () => {
  running.cloud.faults.break("package_download", { hangsInBody: true, times: 1 });
  await press(`Sync to this PC ${EARNEST}`);
  const progress = running.controller.getByRole("progressbar");
  await expect.poll(() => progress.getAttribute("value").then(Number), patience).toBeGreaterThan(0.4);
  await press(`Keep current ${EARNEST}`);
  await progress.waitFor({ state: "detached" });
  await expect.poll(focused).toBe(`Sync to this PC ${EARNEST}`);
  await sync(EARNEST);
});

test("a package that was tampered with is refused, and the show here can still be opened", async () => {
  await sync(EARNEST);
  running.cloud.faults.break("package_download", { damagesBody: true });
  await press(`Sync to this PC ${HUSBAND}`);
  await running.controller
    .getByText(/The downloaded show was rejected.*\nDODAZEZEV_VERIFY · verification/)
    .waitFor();
  await openConsole(EARNEST);
});

test("a show that is downloaded while another is live waits until that has ended", async () => {
  await sync(EARNEST);
  await openConsole(EARNEST);
  await press("Go Live");
  await button("End Show").waitFor();
  await press("Back to shows");
  await press(`Sync to this PC ${HUSBAND}`);
  await running.controller.getByText(/^New version downloaded/).waitFor();
  expect(await button(`Open new version ${HUSBAND}`).isDisabled()).toBe(true);
  await press("Continue show");
  await press("End Show");
  await press("Back to shows");
  await press(`Open new version ${HUSBAND}`);
  await openConsole(HUSBAND);
});

test("from an expired copy, the way that is offered leads to a show that can be opened", async () => {
  const title = "A Short Run";
  const short = sampleShow({ revision: 3, validDays: 15 / 86_400 });
  const prolonged = sampleShow({ revision: 4, createdAt: Date.now() + 1 });
  const jobId = "4f8c9da3-9c8e-4d81-8d51-604c3eaf1bc5";
  await running.remove();
  running = await ProgramWithCloud.start({
    shows: [
      { ...short, title },
      { ...prolonged, title, source: { ...prolonged.source, jobId } },
    ],
  });
  const { faults } = running.cloud;
  faults.break("package_list", {
    json: (list: { readonly packages: readonly object[] }) => ({
      ...list,
      packages: list.packages.slice(0, 1),
    }),
  });
  await running.signIn(() => press("Sign in to Orrivane Cue"));
  await sync(title);
  await press("Sign out");
  await running.controller.getByText("This PC's copy has expired. Sign in to check").waitFor();

  faults.mend("package_list");
  await running.signIn(() => press(`Sign in to Orrivane Cue ${title}`));
  await press(`Review update ${title}`);
  await press("Sync and activate");
  await openConsole(title);
});
