import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { PracticeOperator } from "../../../../tests/builders/practice-operator";
import { firstShowOf } from "../../../../tests/builders/practice-station";
import type { Phone } from "../../../../tools/practice-cloud/phone";
import { type PracticeCloud, startPracticeCloud } from "../../../../tools/practice-cloud/practice-cloud";
import { createSigningKey } from "../../../../tools/sample-show/signing-key";

const signingKey = createSigningKey();
const patience = { timeout: 10_000 };

let cloud: PracticeCloud;
let operator: PracticeOperator;
let phones: readonly Phone[];

beforeEach(async () => {
  vi.spyOn(console, "warn").mockReturnValue();
  cloud = await startPracticeCloud({ signingKey, targetCount: 1 });
  operator = new PracticeOperator(cloud);
  phones = [operator.openPhone(), operator.openPhone()];
  await operator.connect();
  operator.act({ type: "go_live" }, { type: "next" });
  await expectOnPhones(operator.shown.at(-1));
  await expect.poll(() => operator.session.snapshot().resyncStatus, patience).toBe("none");
  expect(await operator.session.setIntermission(Date.now() + 60_000)).toBe(true);
  await expectOnPhones("Intermission");
});
afterEach(async () => {
  vi.restoreAllMocks();
  await operator.session.disconnect();
  await cloud.close();
});

async function expectOnPhones(text: string | undefined): Promise<void> {
  await expect.poll(() => phones.map(({ shown }) => shown.at(-1)), patience).toEqual([text, text]);
}

async function losePhones(): Promise<void> {
  cloud.takeOver(firstShowOf(cloud));
  await expect.poll(() => operator.session.snapshot().status, patience).toBe("replaced");
}

async function endShow(): Promise<void> {
  operator.act({ type: "end_show" });
  await operator.session.endShow();
}

/** Starts a new session without any earlier state. */
function restart(): void {
  operator = new PracticeOperator(cloud);
}

/** Connects the phones, and waits until they have reported what they show. */
async function takePhones(): Promise<void> {
  expect(await operator.connect()).toEqual({ ok: true });
  await expect.poll(() => operator.session.snapshot().lastCloudEvent, patience).toBe("show_live");
}

const goLive = () => operator.act({ type: "go_live" });

test.each([
  { name: "ended", steps: [endShow, takePhones, goLive] },
  { name: "ended after another station took the phones", steps: [losePhones, endShow, takePhones, goLive] },
  {
    name: "started again before the phones were connected",
    steps: [losePhones, endShow, goLive, () => operator.connect()],
  },
  { name: "interrupted by a crash", steps: [restart, takePhones, goLive] },
])("a show $name in an intermission goes live with its caption", async ({ steps }) => {
  for (const step of steps) await step();
  await expect.poll(() => operator.session.snapshot().resyncStatus, patience).toBe("none");
  await expectOnPhones(operator.shown.at(-1));
  expect(operator.session.snapshot().intermissionUntil).toBeNull();
});

test("an intermission continues when the phones are connected again", async () => {
  await losePhones();
  await operator.connect();
  await expectOnPhones("Intermission");
});
