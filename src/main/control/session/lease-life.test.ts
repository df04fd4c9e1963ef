import { setTimeout as pause } from "node:timers/promises";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { PracticeOperator } from "../../../../tests/builders/practice-operator";
import { firstShowOf } from "../../../../tests/builders/practice-station";
import { type PracticeCloud, startPracticeCloud } from "../../../../tools/practice-cloud/practice-cloud";
import { createSigningKey } from "../../../../tools/sample-show/signing-key";
import { CloudAuthClientError } from "../../cloud/cloud-auth-client-error";

const signingKey = createSigningKey();
const patience = { timeout: 10_000 };

let cloud: PracticeCloud;
let operator: PracticeOperator;
/** How far the computer's clock is ahead of the service's. */
let clockLeadMs: number;
/** Time that has passed unnoticed while the computer slept. */
let sleptMs: number;

beforeEach(async () => {
  vi.spyOn(console, "warn").mockReturnValue();
  cloud = await startPracticeCloud({ signingKey, targetCount: 3 });
  clockLeadMs = 0;
  sleptMs = 0;
  operator = new PracticeOperator(cloud, {
    now: () => Date.now() + sleptMs + clockLeadMs,
    uptime: () => Date.now() + sleptMs,
  });
});
afterEach(async () => {
  vi.restoreAllMocks();
  await operator.session.disconnect();
  await cloud.close();
});

const state = () => operator.session.snapshot();
const heldLease = () => cloud.leases.current(firstShowOf(cloud).scope);

test("only the newer one of two connections controls the phones", async () => {
  const answers = await Promise.all([operator.connect(), operator.connect()]);
  expect(answers).toMatchObject([{ code: "control_unavailable" }, { ok: true }]);
  expect(state()).toMatchObject({ status: "connected", leaseGeneration: heldLease()?.generation });
});

test("a connection that is cancelled while it is being made releases its lease", async () => {
  cloud.faults.break("lease_activation", { delayMs: 200 });
  const connecting = operator.connect();
  const asked = () => cloud.requests.map(({ endpoint }) => endpoint);
  await vi.waitFor(() => expect(asked()).toContain("lease_admission"));
  // The station has received the lease and is activating it.
  await pause(50);
  await operator.session.disconnect();
  expect(await connecting).toMatchObject({ code: "control_unavailable" });
  expect([state().status, heldLease()]).toEqual(["disconnected", null]);
});

test.each([
  { endpoint: "lease_admission", status: 503, code: "control_unavailable", offlineAdmissionAllowed: true },
  { endpoint: "lease_admission", status: 409, code: "control_replaced" },
  { endpoint: "lease_activation", status: 500, code: "control_unavailable", offlineAdmissionAllowed: true },
] as const)("says $code when $endpoint answers $status", async ({ endpoint, status, ...answer }) => {
  cloud.faults.break(endpoint, { status });
  expect(await operator.connect()).toMatchObject({ ok: false, ...answer });
  expect(state().status).toBe(answer.code === "control_replaced" ? "replaced" : "offline");
  expect(operator.session.requiresUnlock()).toBe(true);
});

test("the password may be checked here if the account service's reply can't be read", async () => {
  const unreadable = new CloudAuthClientError("invalid_response", { stage: "firebase_refresh" });
  const auth = { getValidIdToken: () => Promise.reject(unreadable) };
  expect(await new PracticeOperator(cloud, { auth }).connect()).toMatchObject({
    code: "control_unavailable",
    offlineAdmissionAllowed: true,
  });
});

test.each([
  {
    name: "an account that the cloud refuses",
    json: { code: "TOKEN_REVOKED" },
    isAccountAtFault: true,
  },
  { name: "a wrong password", json: { message: "Invalid DOZ credentials." }, isAccountAtFault: false },
])("$name is distinguished from other failures", async ({ json, isAccountAtFault }) => {
  const onAccountRefused = vi.fn();
  cloud.faults.break("lease_admission", { status: 401, json });
  const answer = await new PracticeOperator(cloud, { onAccountRefused }).connect();
  expect(answer).toMatchObject({ code: isAccountAtFault ? "cloud_not_connected" : "doz_unlock_failed" });
  expect(onAccountRefused).toHaveBeenCalledTimes(isAccountAtFault ? 1 : 0);
});

test("after a failed renewal the lease is requested again, and the phones follow as before", async () => {
  await operator.connect();
  operator.act({ type: "go_live" });
  await expect.poll(() => state().resyncStatus).toBe("none");
  cloud.faults.break("lease_renewal", { status: 503, times: 1 });
  expect(await operator.session.recover()).toBe(false);
  expect(state().status).toBe("offline");
  operator.act({ type: "next" });
  await expect.poll(() => [state().resyncStatus, state().cloudAckIndex], patience).toEqual(["none", 1]);
});

test.each([
  { target: 0, fault: { status: 503 } },
  { target: 1, fault: { status: 404 } },
  { target: 0, fault: { neverReplies: true } },
  { target: 2, fault: { neverReplies: true } },
])(
  "phones follow and the lease is renewed while target $target of three is dead: $fault",
  async ({ target, fault }) => {
    const expectInStepWithin = async (timeout: number) => {
      const follows = () => [
        state().resyncStatus,
        phones.some(({ shown }) => shown.at(-1) === operator.shown.at(-1)),
      ];
      await expect.poll(follows, { timeout }).toEqual(["none", true]);
    };
    const phones = cloud.targets.map((_, index) => operator.openPhone(index));
    cloud.breakTarget(target, fault);
    const startedAt = performance.now();
    expect(await operator.connect()).toEqual({ ok: true });
    expect(performance.now() - startedAt).toBeLessThan(2000);
    operator.act({ type: "go_live" });
    await expectInStepWithin(2000);
    expect(await operator.session.recover()).toBe(true);
    operator.act({ type: "next" });
    await expectInStepWithin(2000);

    // Another target fails instead.
    cloud.mendTarget(target);
    cloud.breakTarget((target + 1) % 3, fault);
    operator.act({ type: "next" });
    await expectInStepWithin(10_000);
  },
);

test("after a crash, the phones are connected as soon as the previous run's lease has expired", async () => {
  await operator.connect();
  const unreleasedPhones = { jobId: firstShowOf(cloud).newest.source.jobId, leaseGeneration: 1 };
  const uptime = () => Date.now() + sleptMs;
  const restart = (deviceId: string) => new PracticeOperator(cloud, { deviceId, unreleasedPhones, uptime });
  const restarted = restart("projector-after-the-crash");
  const unconnected = restart("projector-never-connected");
  const inBackground = { replaceExisting: false, allowLegacyAdmission: false };
  const connecting = restarted.connect(inBackground);
  await expect.poll(() => cloud.requests.at(-1)?.status).toBe(409);
  await expect.poll(() => restarted.session.waitsForOldLease()).toBe(true);
  expect(restarted.session.snapshot().status).toBe("connecting");
  const old = heldLease();
  if (old) cloud.leases.release(old);
  expect(await connecting).toEqual({ ok: true });
  expect(restarted.session.waitsForOldLease()).toBe(false);

  // The old lease can't exist any more once this run has held the phones, or after ten minutes.
  cloud.takeOver(firstShowOf(cloud));
  expect(await restarted.connect(inBackground)).toMatchObject({ code: "control_replaced" });
  sleptMs = 10 * 60_000;
  expect(await unconnected.connect(inBackground)).toMatchObject({ code: "control_replaced" });
  await restarted.session.disconnect();
});

test.each([
  { name: "at once", fault: { status: 409 }, answer: { ok: false, code: "control_replaced" } },
  {
    name: "without a reason",
    fault: { gateway: { status: 409 } },
    answer: { ok: false, code: "control_replaced" },
  },
  { name: "late", fault: { status: 409, delayMs: 1000 }, answer: { ok: true } },
])(
  "two operators never lead a part of the phones each: a target refuses $name",
  async ({ fault, answer }) => {
    cloud.breakTarget(2, fault);
    expect(await operator.connect()).toMatchObject(answer);
    await expect.poll(() => state().status, patience).toBe("replaced");
    expect(operator.session.requiresUnlock()).toBe(true);
  },
);

test("a renewal without the service's time doesn't cost the lease if the clock is ten minutes ahead", async () => {
  clockLeadMs = 10 * 60_000;
  expect(await operator.connect()).toEqual({ ok: true });
  const { get } = Headers.prototype;
  vi.spyOn(Headers.prototype, "get").mockImplementation(function (this: Headers, name) {
    return name === "date" ? null : get.call(this, name);
  });
  await expect.poll(() => state().status).toBe("connected");
  expect(await operator.session.recover()).toBe(true);
  expect(operator.session.requiresUnlock()).toBe(false);
});

test.each([-10, 10])("phones follow a computer whose clock is %i minutes ahead", async (minutes) => {
  clockLeadMs = minutes * 60_000;
  expect(await operator.connect()).toEqual({ ok: true });
  operator.act({ type: "go_live" });
  await expect.poll(() => state().resyncStatus).toBe("none");
  expect(await operator.session.recover()).toBe(true);
  await expect.poll(() => state().status).toBe("connected");

  // The clock is corrected.
  clockLeadMs = 0;
  expect(operator.session.requiresUnlock()).toBe(false);
  expect(await operator.session.recover()).toBe(true);
});

test.each(["lease_admission", "lease_activation", "lease_renewal"] as const)(
  "a clock that is set during a request (%s) doesn't cost the lease",
  async (endpoint) => {
    const setClock = (answer: object) => {
      clockLeadMs = 60 * 60_000;
      return answer;
    };
    cloud.faults.break(endpoint, { json: setClock, times: 1 });
    expect(await operator.connect()).toEqual({ ok: true });
    expect(await operator.session.recover()).toBe(true);
    expect([clockLeadMs > 0, operator.session.requiresUnlock()]).toEqual([true, false]);
  },
);

test.each([-60, -20, 60])(
  "an intermission ends in time by a clock that is %i minutes ahead",
  async (minutes) => {
    const MINUTE_MS = 60_000;
    const [[channel] = []] = cloud.targets;
    const minutesOnPhones = () =>
      Math.round(((channel?.state.intermissionUntil ?? 0) - Date.now()) / MINUTE_MS);
    const minutesOnConsole = () =>
      Math.round(((state().intermissionUntil ?? 0) - Date.now() - clockLeadMs) / MINUTE_MS);
    clockLeadMs = minutes * MINUTE_MS;
    await operator.connect();
    operator.act({ type: "go_live" });
    await expect.poll(() => state().resyncStatus).toBe("none");
    expect(await operator.session.setIntermission(Date.now() + clockLeadMs + 20 * MINUTE_MS)).toBe(true);
    expect([minutesOnPhones(), minutesOnConsole()]).toEqual([20, 20]);

    // Intermissions of other stations use the service's clock.
    channel?.dropStreams();
    await expect.poll(() => state().status).toBe("offline");
    await expect.poll(() => state().resyncStatus, patience).toBe("none");
    expect([minutesOnPhones(), minutesOnConsole()]).toEqual([20, 20]);

    // The clock is corrected.
    clockLeadMs = 0;
    expect([minutesOnPhones(), minutesOnConsole()]).toEqual([20, 20]);
    expect(await operator.session.setIntermission(Date.now() + 20 * MINUTE_MS)).toBe(true);
    await operator.session.recover();
    await expect.poll(() => state().resyncStatus, patience).toBe("none");
    expect([minutesOnPhones(), minutesOnConsole()]).toEqual([20, 20]);
  },
);

test("a failed End Show blocks the next show only until its lease expires, even with a slow clock", async () => {
  clockLeadMs = -60 * 60_000;
  await operator.connect();
  operator.act({ type: "go_live" });
  await expect.poll(() => state().resyncStatus).toBe("none");
  cloud.faults.break("command", { status: 503 });
  expect(await operator.session.endShow()).toBe(false);
  expect(operator.session.endBlocksMutation()).toBe(true);
  // The longest duration of a lease.
  sleptMs = 5 * 60_000;
  expect(operator.session.endBlocksMutation()).toBe(false);
});

test("a computer that slept until its lease expired only needs the password", async () => {
  await operator.connect();
  sleptMs = 10 * 60_000;
  const { length } = cloud.requests;
  expect(await operator.session.recover()).toBe(false);
  expect(operator.session.requiresUnlock()).toBe(true);
  expect(operator.session.hasTerminalAuthorityFailure()).toBe(true);
  expect(cloud.requests).toHaveLength(length);
});
