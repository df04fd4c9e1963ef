import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { Phone } from "../tools/practice-cloud/phone";
import { type PracticeCloud, startPracticeCloud } from "../tools/practice-cloud/practice-cloud";
import type { PublishedShow } from "../tools/practice-cloud/published-show";
import type { ShowChannel } from "../tools/practice-cloud/show-channel";
import { createSigningKey } from "../tools/sample-show/signing-key";
import { CloudStation } from "./builders/cloud-station";
import { temporaryFolder } from "./builders/temporary-folder";
import { PASSWORD, TheatreComputer } from "./builders/theatre-computer";

const signingKey = createSigningKey();
const NEW = "Corrected";
const CUE = 4;

let cloud: PracticeCloud;
let show: PublishedShow;
let channel: ShowChannel;
let phone: Phone;
let first: CloudStation;
let spare: CloudStation;

async function startStation(): Promise<CloudStation> {
  const station = await CloudStation.start(cloud, new TheatreComputer(temporaryFolder(), signingKey));
  await station.openShow(show.newest.source.jobId);
  return station;
}

/** The first computer has corrected the script and runs the show. The spare computer still has the old script. */
beforeEach(async () => {
  vi.spyOn(console, "warn").mockReturnValue();
  cloud = await startPracticeCloud({ signingKey, password: PASSWORD, targetCount: 2 });
  show = cloud.shows[0] as PublishedShow;
  [channel] = cloud.targets[0] as unknown as [ShowChannel];
  phone = channel.openPhone("en");
  first = await startStation();
  spare = await startStation();

  await first.unlock();
  cloud.publish(show, { cueIndex: CUE, texts: { en: NEW } });
  await expect.poll(() => first.packages.snapshot().contentUpdate?.status).toBe("ready");
  await first.packages.activatePending(show.newest.source.jobId);
  await first.run.act({ type: "go_live", sequence: CUE });
  await expect.poll(() => phone.shown.at(-1)).toContain(NEW);
});
afterEach(async () => {
  await Promise.all([first.stop(), spare.stop()]);
  vi.restoreAllMocks();
  vi.unstubAllEnvs();
  await cloud.close();
});

/** Begins the show on the spare computer alone, and then gives it the phones. */
async function takeOverLive(): Promise<void> {
  spare.account.userId = null;
  await spare.unlock();
  await spare.run.act({ type: "go_live", sequence: CUE, audience: "local" });
  spare.account.userId = "operator";
  await spare.unlock();
}

test.each([
  {
    name: "before it goes live",
    takeOver: async () => {
      await spare.unlock();
      await spare.run.act({ type: "go_live", sequence: CUE });
    },
  },
  { name: "in a live show", takeOver: takeOverLive },
])("a spare computer that takes the phones $name gets the corrected script", async ({ takeOver }) => {
  await takeOver();
  await expect.poll(() => spare.textAt(CUE), { timeout: 5000 }).toBe(NEW);
  const isInStep = () =>
    spare.session.snapshot().resyncStatus === "none" && phone.shown.at(-1)?.includes(NEW);
  await expect.poll(isInStep, { timeout: 10_000 }).toBe(true);
  expect(spare.run.show).toMatchObject({ showLive: true, projectionState: { localProjectionIndex: CUE } });
  await spare.run.act({ type: "next" });
  await expect.poll(() => phone.shown.at(-1)).toContain(spare.textAt(CUE + 1));
});

test.each([
  { name: "has not finished", prepare: () => {} },
  {
    name: "could only cancel in some regions",
    prepare: () => {
      show.areTargetsIndependent = true;
      channel.hasCancelledEdit = true;
    },
  },
  { name: "has not finished because a region is down", prepare: () => cloud.breakTarget(1, { status: 503 }) },
  {
    name: "could only cancel where no region is down",
    prepare: () => {
      show.areTargetsIndependent = true;
      channel.hasCancelledEdit = true;
      cloud.breakTarget(1, { status: 503 });
    },
  },
])("a spare computer completes a correction that the first computer $name", async ({ prepare }) => {
  const newer = "Corrected again";
  show.propose({ cueIndex: CUE, texts: { en: newer } });
  show.stageEdit();
  prepare();
  // The next poll is 10 s after this one. The phones are dark, so the computer must not wait for it.
  spare.corrections.checkNow();
  await spare.unlock();
  await spare.run.act({ type: "go_live", sequence: CUE });
  await expect.poll(() => spare.textAt(CUE), { timeout: 5000 }).toBe(newer);
  await expect.poll(() => phone.shown.at(-1), { timeout: 8500 }).toContain(newer);
  expect(spare.run.show.showLive).toBe(true);
});

test("when a region fails, the phones of the next one begin with a correction that is only staged", async () => {
  const newer = "Corrected again";
  await first.run.act({ type: "end_show" });
  show.propose({ cueIndex: CUE, texts: { en: newer } });
  show.stageEdit();
  await spare.openShow(show.newest.source.jobId);
  cloud.faults.break("subtitle_activation", { status: 503 });
  await takeOverLive();
  await expect.poll(() => channel.state.isBlackedOut).toBe(true);
  await expect.poll(() => spare.session.snapshot().status).toBe("offline");

  cloud.breakTarget(0, { status: 503 });
  const [other] = cloud.targets[1] as unknown as [ShowChannel];
  phone = other.openPhone("en");
  await expect.poll(() => spare.session.snapshot().status).toBe("connected");
  expect(phone.shown).toEqual(["The show has not begun."]);
  cloud.faults.mend("subtitle_activation");
  await expect.poll(() => phone.shown.at(-1)).toContain(newer);
});

test("if the corrected script can't be downloaded, the operator learns what the phones need", async () => {
  cloud.faults.break("package_download", { status: 503 });
  await spare.unlock();
  await spare.run.act({ type: "go_live", sequence: CUE });
  await expect
    .poll(() => spare.packages.snapshot().contentUpdate)
    .toMatchObject({ status: "error", reasonKey: "required_by_phones" });
  expect(phone.shown.at(-1)).toBe("");
});
