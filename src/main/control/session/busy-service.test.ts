/*
 * Checks how the station paces its commands while the service refuses them as busy. `start`
 * connects an operator to a practice cloud with one phone per target. The tests then break the
 * command endpoint, step through cues and wait for a phone to catch up. Each `start` replaces the
 * shared cloud, operator and phones, so the tests can't run concurrently.
 */
import { setTimeout as pause } from "node:timers/promises";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { PracticeOperator } from "../../../../tests/builders/practice-operator";
import type { Phone } from "../../../../tools/practice-cloud/phone";
import { type PracticeCloud, startPracticeCloud } from "../../../../tools/practice-cloud/practice-cloud";
import { createSigningKey } from "../../../../tools/sample-show/signing-key";

const signingKey = createSigningKey();
const next = { type: "next" } as const;

let cloud: PracticeCloud;
let operator: PracticeOperator;
let phones: readonly Phone[];

async function start(targetCount: number): Promise<void> {
  cloud = await startPracticeCloud({ signingKey, targetCount });
  operator = new PracticeOperator(cloud);
  phones = cloud.targets.map((_, index) => operator.openPhone(index));
  await operator.connect();
  operator.act({ type: "go_live" });
  await expectInStepWithin(2000);
}

beforeEach(() => {
  vi.spyOn(console, "warn").mockReturnValue();
});
afterEach(async () => {
  vi.restoreAllMocks();
  await operator.session.disconnect();
  await cloud.close();
});

async function expectInStepWithin(timeout: number): Promise<void> {
  // Both are read in one poll, so they must hold together.
  const follows = () => [
    operator.session.snapshot().resyncStatus,
    phones.some(({ shown }) => shown.at(-1) === operator.shown.at(-1)),
  ];
  await expect.poll(follows, { timeout }).toEqual(["none", true]);
}

test.each([429, 503])("a service that refuses every command with %i is not flooded", async (status) => {
  await start(3);
  cloud.faults.break("command", { status });
  const { length } = cloud.requests;
  operator.act(next);
  await pause(6000);
  const asked = cloud.requests.slice(length).map(({ endpoint }) => endpoint);
  // Repeating the step every 500 ms, the publisher's base delay, would make about 12 requests in
  // these 6 seconds.
  expect(asked.filter((endpoint) => endpoint === "command").length).toBeLessThan(12);
  // Refused commands can end in a lost connection, which mustn't lead to a rapid series of new
  // streams.
  expect(asked.filter((endpoint) => endpoint === "event_stream").length).toBeLessThan(6);
  cloud.faults.mend("command");
  await expectInStepWithin(10_000);
});

test.each([
  { status: 429, targetCount: 1 },
  { status: 429, targetCount: 2, retryAfter: 1 },
  { status: 503, targetCount: 1 },
  { status: 503, targetCount: 2, retryAfter: 1 },
])(
  "fast steps end in step where seven commands a second get through: %o",
  async ({ targetCount, ...fault }) => {
    await start(targetCount);
    const seen = phones.map(({ shown }) => shown.length);
    cloud.faults.break("command", { ...fault, allowedPerSecond: 7 });
    // 20 steps a second for 3 seconds, of which about 21 commands can get through meanwhile.
    for (let step = 0; step < 60; step += 1) {
      operator.act(next);
      await pause(50);
    }
    await expectInStepWithin(7000);
    // While the service only asks the station to wait, the phones mustn't be dark.
    const texts = phones.flatMap(({ shown }, index) => shown.slice(seen[index]));
    // `offer` waits only after a 429. A 503 is reported as a loss, so the phones may go dark then.
    if (fault.status === 429) expect(texts).not.toContain("");
  },
);
