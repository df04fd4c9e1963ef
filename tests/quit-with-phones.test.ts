/*
 * Ends a live show that reaches a phone in several ways, then checks what the phone still shows
 * and how the next start connects. Before each test, a practice cloud, a computer and a station
 * are built and the show goes live, so a test begins with a lit phone. The tests then break single
 * cloud requests and quit, or leave the first station running as after a crash. Most go on to
 * start a second station on the same computer.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { confirmQuit, registerQuitHandling } from "../src/main/show/quit";
import type { Phone } from "../tools/practice-cloud/phone";
import { type PracticeCloud, startPracticeCloud } from "../tools/practice-cloud/practice-cloud";
import type { ShowChannel } from "../tools/practice-cloud/show-channel";
import { createSigningKey } from "../tools/sample-show/signing-key";
import { CloudStation } from "./builders/cloud-station";
import { firstShowOf } from "./builders/practice-station";
import { temporaryFolder } from "./builders/temporary-folder";
import { PASSWORD, TheatreComputer } from "./builders/theatre-computer";

const signingKey = createSigningKey();

let cloud: PracticeCloud;
let channel: ShowChannel;
let computer: TheatreComputer;
let station: CloudStation;
let phone: Phone;

beforeEach(async () => {
  vi.spyOn(console, "warn").mockReturnValue();
  cloud = await startPracticeCloud({ signingKey, password: PASSWORD, targetCount: 1 });
  // The cloud is started with one target, and the first entry of that target is the channel whose
  // phone the tests watch.
  [channel] = cloud.targets[0] as unknown as [ShowChannel];
  phone = channel.openPhone("en");
  computer = new TheatreComputer(temporaryFolder(), signingKey);
  station = await CloudStation.start(cloud, computer);
  await station.openShow(channel.show.newest.source.jobId);
  await station.unlock();
  await station.run.act({ type: "go_live" });
  // Without this wait, a test could act before the first cue has reached the phone, and a dark
  // phone would prove nothing.
  await expect.poll(() => phone.shown.at(-1)).toContain(station.textAt(0));
});
// The station stops before the cloud that it is connected to. A test that starts a further station
// must stop it itself or assign it to `station`.
afterEach(async () => {
  await station.stop();
  vi.restoreAllMocks();
  vi.unstubAllEnvs();
  await cloud.close();
});

async function quit(): Promise<void> {
  const { shell, show } = station.run;
  registerQuitHandling({ shell, show });
  shell.application.quit();
  expect(confirmQuit(shell.application, show)).toMatchObject({ ok: true });
  // This timeout is longer than the 3000 ms allowed below, so a quit of 4 seconds fails there with
  // its measured time.
  await expect.poll(() => shell.application.hasQuit, { timeout: 5000 }).toBe(true);
}

async function loseConnection(): Promise<void> {
  // The fault comes before the streams are dropped, because a reconnection would otherwise succeed
  // and the status might never stay offline.
  cloud.faults.break("event_stream", { status: 503 });
  channel.dropStreams();
  await expect.poll(() => station.session.snapshot().status).toBe("offline");
}

test("the phones are dark after the operator has quit during the show, even if a cue is still being sent", async () => {
  // The cue is held up for 200 ms, so the quit begins while it is on its way. The phone must still
  // end with an empty text.
  cloud.faults.break("command", { delayMs: 200, times: 1 });
  await station.run.act({ type: "next" });
  await quit();
  expect(phone.shown.at(-1)).toBe("");
});

test("the program quits soon if the connection was lost and the cloud never answers", async () => {
  await loseConnection();
  cloud.faults.break("lease_release", { neverReplies: true });
  // The clock starts after the connection is lost, so only the quit itself is measured.
  const startedAt = performance.now();
  await quit();
  expect(performance.now() - startedAt).toBeLessThan(3000);
});

test.each([
  {
    name: "a crash in a blackout, the phones wait for the old lease",
    // Nothing quits the first station here, so it still holds its lease when the next one starts.
    end: () => station.run.act({ type: "blackout" }),
    status: "connecting",
  },
  {
    name: "a quit without a network, the phones wait for the old lease, too",
    end: async () => {
      await loseConnection();
      cloud.faults.break("lease_release", { status: 503 });
      await quit();
    },
    status: "connecting",
  },
  {
    name: "a crash and another start without the phones, they still wait",
    end: async () => {
      const restarted = await CloudStation.start(cloud, computer);
      cloud.faults.break("lease_admission", { status: 503 });
      await restarted.unlock();
      await restarted.stop();
    },
    status: "connecting",
  },
  {
    name: "a quit, another operator who leads the phones is reported at once",
    end: async () => {
      await quit();
      cloud.takeOver(firstShowOf(cloud));
    },
    status: "replaced",
  },
  {
    name: "a quit when the lease had expired, another operator is reported at once, too",
    end: async () => {
      cloud.faults.break("lease_release", { status: 401 });
      await quit();
      cloud.takeOver(firstShowOf(cloud));
    },
    status: "replaced",
  },
])("after $name", async ({ end, status }) => {
  await end();
  const restarted = await CloudStation.start(cloud, computer);
  // The program knows the password, but can only connect the phones later.
  cloud.faults.break("lease_admission", { status: 503, times: 1 });
  expect(await restarted.unlock()).toMatchObject({ ok: true });
  const { session } = restarted;
  // Both values are read in the same poll: the wait for the old lease must be true with
  // "connecting" and false with "replaced".
  await expect
    .poll(() => [session.snapshot().status, session.waitsForOldLease()])
    .toEqual([status, status === "connecting"]);
  await restarted.stop();
});

test("after a quit during the show, a correction can be applied before the next one", async () => {
  await quit();
  await station.stop();
  // Assigning the new station to the shared variable lets the cleanup stop it.
  station = await CloudStation.start(cloud, computer);
  await station.packages.refresh();
  await station.unlock();
  const show = firstShowOf(cloud);
  cloud.publish(show, { cueIndex: 0, texts: { en: "Corrected" } });
  const correction = () => station.packages.snapshot().contentUpdate;
  await expect.poll(correction).toMatchObject({ status: "ready", canApply: true });
  expect(await station.packages.activatePending(show.newest.source.jobId)).toMatchObject({ ok: true });
  // The corrected line must be there before the show goes live; the phone gets it afterwards.
  expect(station.textAt(0)).toBe("Corrected");
  await station.run.act({ type: "go_live" });
  await expect.poll(() => phone.shown.at(-1)).toContain("Corrected");
});
