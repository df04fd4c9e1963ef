import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { PracticeOperator } from "../../../../tests/builders/practice-operator";
import type { SeenRequest } from "../../../../tools/practice-cloud/listen";
import { startPracticeCloud } from "../../../../tools/practice-cloud/practice-cloud";
import { createSigningKey } from "../../../../tools/sample-show/signing-key";

beforeEach(() => {
  vi.useFakeTimers({
    toFake: ["setTimeout", "clearTimeout", "setInterval", "clearInterval", "Date", "performance"],
  });
  vi.spyOn(console, "info").mockReturnValue();
  vi.spyOn(console, "warn").mockReturnValue();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** The network takes real time, however fast the clock runs. */
async function until(isDone: () => boolean): Promise<void> {
  while (!isDone()) await new Promise((resolve) => setImmediate(resolve));
}

test("the phones stay connected for more than an hour, through failed renewals and a new stream", async () => {
  const cloud = await startPracticeCloud({ signingKey: createSigningKey(), targetCount: 1 });
  const seen = new Set<string>();
  const operator: PracticeOperator = new PracticeOperator(cloud, {
    onChanged: () => seen.add(operator.session.snapshot().status),
  });
  const phone = operator.openPhone();
  const [[channel] = []] = cloud.targets;
  await operator.connect();
  operator.act({ type: "go_live" });
  await until(() => operator.session.snapshot().resyncStatus === "none");
  seen.clear();

  for (let seconds = 0; seconds < 70 * 60; seconds += 20) {
    if (seconds === 600) cloud.faults.break("lease_renewal", { status: 503, times: 1 });
    operator.act({ type: seconds % 40 === 0 ? "next" : "previous" });
    await until(
      () =>
        phone.shown.at(-1) === operator.shown.at(-1) && operator.session.snapshot().resyncStatus === "none",
    );
    const { length } = cloud.requests;
    await vi.advanceTimersByTimeAsync(20_000);
    // A renewal consists of a request to the service and one to the target.
    const isRenewing = ({ endpoint, status }: SeenRequest) => endpoint === "lease_renewal" && status === 200;
    await until(() => !cloud.requests.slice(length).slice(-1).some(isRenewing));
  }
  expect([...seen]).toEqual(["connected"]);
  expect(cloud.requests.filter(({ endpoint }) => endpoint === "event_stream")).toHaveLength(2);
  expect(cloud.requests.filter(({ endpoint }) => endpoint === "lease_admission")).toHaveLength(1);
  expect(channel?.openStreams).toBe(1);
  await operator.session.disconnect();
  await cloud.close();
});

test("if the phones never receive the end of the show, they are disconnected when the lease expires, even with a slow clock", async () => {
  const cloud = await startPracticeCloud({ signingKey: createSigningKey(), targetCount: 1 });
  const operator = new PracticeOperator(cloud, { now: () => Date.now() - 3_600_000 });
  const { session } = operator;
  await operator.connect();
  operator.act({ type: "go_live" });
  await until(() => session.snapshot().resyncStatus === "none");
  expect(session.script.subtitleAccess()).not.toBeNull();
  cloud.faults.break("command", { status: 503 });
  expect(await session.endShow()).toBe(false);
  // The credential isn't renewed any more, so it can't be used to request corrections.
  expect([session.snapshot().status, session.script.subtitleAccess()]).toEqual(["connected", null]);
  await vi.advanceTimersByTimeAsync(121_000);
  await until(() => session.snapshot().status === "disconnected");
  expect(session.endStatus()).toEqual({ unconfirmed: true, retryAvailable: false });
  await cloud.close();
});
