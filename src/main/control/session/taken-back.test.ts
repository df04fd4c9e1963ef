/*
 * Checks which line a phone shows after the connection to it was lost or has changed hands, with a
 * practice cloud in place of the real one. Tests take the lease away, connect another station or
 * imitate a restart, then compare the phone's last line with the operator's. A station that led
 * the phone itself is followed even after a step back. If another one has led it on, the session
 * stays "blocked" until its operator catches up or goes live.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { PracticeOperator } from "../../../../tests/builders/practice-operator";
import { firstShowOf } from "../../../../tests/builders/practice-station";
import type { Phone } from "../../../../tools/practice-cloud/phone";
import { type PracticeCloud, startPracticeCloud } from "../../../../tools/practice-cloud/practice-cloud";
import { createSigningKey } from "../../../../tools/sample-show/signing-key";

const signingKey = createSigningKey();
const previous = { type: "previous" } as const;
const next = { type: "next" } as const;

let cloud: PracticeCloud;
/**
 * Some tests put another station here. state(), expectInStep() and the cleanup then use that one,
 * so the test has to disconnect the former itself.
 */
let operator: PracticeOperator;
let phone: Phone;

beforeEach(async () => {
  vi.spyOn(console, "warn").mockReturnValue();
  cloud = await startPracticeCloud({ signingKey, targetCount: 1 });
  operator = new PracticeOperator(cloud);
  phone = operator.openPhone();
  await operator.connect();
  // Later numbers relate to this 30: a station that starts at 28 or 29 is behind the phone, one at
  // 34 is ahead.
  operator.act({ type: "go_live" }, { type: "jump", sequence: 30 });
  await expectInStep();
});
afterEach(async () => {
  vi.restoreAllMocks();
  await operator.session.disconnect();
  await cloud.close();
});

const state = () => operator.session.snapshot();

/**
 * Must be called after the operator has acted, because the expected line is read only once. Status
 * and phone are polled together, since the phone can show the right line before the session has
 * finished its resync.
 */
async function expectInStep(): Promise<void> {
  await expect
    .poll(() => [state().resyncStatus, phone.shown.at(-1)], { timeout: 5000 })
    .toEqual(["none", operator.shown.at(-1)]);
}

/**
 * The old session stays connected, since a crashed run releases nothing. Only its record of the
 * phones is handed over.
 */
function restartAfterCrash(): PracticeOperator {
  return new PracticeOperator(cloud, { unreleasedPhones: operator.session.unreleasedPhones() });
}

async function loseToAnotherOperator(): Promise<void> {
  cloud.takeOver(firstShowOf(cloud));
  await expect.poll(() => state().status).toBe("replaced");
}

async function loseLease(): Promise<void> {
  cloud.faults.break("lease_renewal", { status: 401, times: 1 });
  expect(await operator.session.recover()).toBe(false);
  expect(operator.session.requiresUnlock()).toBe(true);
}

test.each([
  {
    name: "a step back after another operator took them",
    steps: [loseToAnotherOperator, () => operator.act(previous)],
  },
  { name: "a step back after the lease was lost", steps: [loseLease, () => operator.act(previous)] },
  {
    name: "a step back while the connection was down",
    steps: [
      () => cloud.faults.break("command", { status: 503, times: 1 }),
      () => operator.act(previous),
      loseToAnotherOperator,
    ],
  },
  {
    name: "a step back and a blackout",
    steps: [loseLease, () => operator.act(previous, { type: "blackout" })],
  },
])("phones that are taken back follow $name", async ({ steps }) => {
  // The order matters: the step back from 30 to 29 comes after the loss, or after a fault that
  // stops its command, so it can't reach the phone before connect().
  for (const step of steps) await step();
  expect(await operator.connect()).toEqual({ ok: true });
  await expectInStep();
  operator.act(next, { type: "reactivate" });
  await expectInStep();
});

test.each([
  { name: "knows", hear: () => expect.poll(() => state().status).toBe("replaced") },
  { name: "doesn't know yet", hear: () => undefined },
])(
  "a station that $name that another one leads the phones ends its show with nothing left to do",
  async ({ hear }) => {
    cloud.takeOver(firstShowOf(cloud));
    await hear();
    // In the second case, the session may still count as connected here, and has to cope with the
    // takeover while it ends the show.
    expect(await operator.session.endShow()).toBe(true);
    expect(operator.session.endStatus()).toEqual({ unconfirmed: false, retryAvailable: false });
    expect(state().status).toBe("replaced");
    expect(await operator.connect()).toEqual({ ok: true });
  },
);

test.each([
  { name: "on a good connection", catchUp: () => operator.act(next) },
  { name: "and stepped back at once", catchUp: () => operator.act(next, previous) },
  {
    name: "while the connection is down",
    catchUp: async () => {
      // The fault comes before the drop, or the session could open a new stream at once. It is
      // mended after the step, so the station catches up while offline.
      cloud.faults.break("event_stream", { status: 503 });
      cloud.targets[0]?.[0]?.dropStreams();
      await expect.poll(() => state().status).toBe("offline");
      operator.act(next);
      cloud.faults.mend("event_stream");
    },
  },
])("phones that are ahead of another station wait until it has caught up $name", async ({ catchUp }) => {
  const first = operator;
  operator = new PracticeOperator(cloud);
  operator.act({ type: "go_live" }, { type: "jump", sequence: 28 }, { type: "blackout" });
  await operator.connect();
  await expect.poll(() => [state().resyncStatus, phone.shown.at(-1)]).toEqual(["blocked", ""]);
  // This step from 28 to 29 leaves the station one behind the phone. catchUp() then reaches 30,
  // and having been there once is enough: the case that returns to 29 at once is followed, too.
  operator.act(next, { type: "reactivate" });
  expect(state().resyncStatus).toBe("blocked");
  await catchUp();
  await expectInStep();
  operator.act(previous);
  await expectInStep();
  await first.session.disconnect();
});

test("phones stay where another operator has led them, even at a cue that this one had left", async () => {
  // Taken before the step back, so this is the line at 30, to which the other operator leads the
  // phone again.
  const [cue] = phone.shown.slice(-1);
  operator.act(previous);
  await expectInStep();
  const other = new PracticeOperator(cloud);
  other.act({ type: "go_live" }, { type: "jump", sequence: 30 });
  await other.connect();
  await expect.poll(() => [phone.shown.at(-1), state().status]).toEqual([cue, "replaced"]);
  await operator.connect();
  await expect.poll(() => [state().resyncStatus, phone.shown.at(-1)]).toEqual(["blocked", cue]);
  await other.session.disconnect();
});

/** Connects the phones to another station, which is behind them. Returns the operator of the first one. */
async function changeStation(): Promise<PracticeOperator> {
  const first = operator;
  operator = new PracticeOperator(cloud);
  await operator.connect();
  await expect.poll(() => state().resyncStatus).toBe("blocked");
  return first;
}

test("phones that are ahead of another station go dark only once when it goes live", async () => {
  const first = await changeStation();
  const shownBefore = phone.shown.length;
  operator.act({ type: "go_live" });
  await operator.session.whenPublished();
  // Compares everything shown since, not just the last line, so a second blackout in between would
  // fail the test.
  expect(phone.shown.slice(shownBefore)).toEqual(["", operator.shown.at(-1)]);
  await first.session.disconnect();
});

test("phones that are ahead follow a Go Live even if the operator connects them again in the middle of it", async () => {
  const first = await changeStation();
  operator.act({ type: "go_live" });
  await operator.connect();
  await expectInStep();
  await first.session.disconnect();
});

test("a Go Live that another operator interrupts doesn't move the phones back after that one has continued", async () => {
  const other = await changeStation();
  operator.act({ type: "go_live" });
  // Connects while the Go Live is still under way, then steps from 30 to 31. The permission to
  // move the phone back must not outlast this takeover.
  await other.connect();
  other.act(next);
  await expect.poll(() => [phone.shown.at(-1), state().status]).toEqual([other.shown.at(-1), "replaced"]);
  await operator.connect();
  await expect
    .poll(() => [state().resyncStatus, phone.shown.at(-1)])
    .toEqual(["blocked", other.shown.at(-1)]);
  await other.session.disconnect();
});

test.each([
  { name: "at once", fail: () => undefined },
  {
    name: "at the second attempt, because the reply to the first one was lost",
    fail: async () => {
      cloud.faults.break("lease_admission", { losesReply: true, times: 1 });
      expect(await operator.connect()).toMatchObject({ ok: false });
    },
  },
])(
  "phones that a crashed run has led follow a step back when the new one connects $name",
  async ({ fail }) => {
    const crashed = operator;
    operator = restartAfterCrash();
    // At 29, the new run is one behind the phone. It is followed because it has the crashed run's
    // record, while an unrelated station would be blocked.
    operator.act({ type: "go_live" }, { type: "jump", sequence: 29 });
    await fail();
    await operator.connect();
    await expectInStep();
    await crashed.session.disconnect();
  },
);

test.each([
  { name: "after a crash", restart: restartAfterCrash },
  { name: "in the same run", restart: () => operator },
])("phones that a spare computer has led on don't follow the first one back $name", async ({ restart }) => {
  const first = operator;
  const returning = restart();
  const spare = new PracticeOperator(cloud);
  spare.act({ type: "go_live" }, { type: "jump", sequence: 34 });
  await spare.connect();
  await expect.poll(() => phone.shown.at(-1)).toBe(spare.shown.at(-1));
  // The show continues on the first computer alone, until the operator enters the password.
  returning.act({ type: "go_live" }, { type: "jump", sequence: 31 });
  await returning.connect();
  // The returning station is at 31, past the 30 to which it last led the phone, but behind the
  // spare's 34.
  await expect.poll(() => returning.session.snapshot().resyncStatus).toBe("blocked");
  expect(phone.shown.at(-1)).toBe(spare.shown.at(-1));
  // In the case without a crash, the first and the returning operator are the same, so that
  // session is disconnected twice.
  await Promise.all([first, spare, returning].map(({ session }) => session.disconnect()));
});
