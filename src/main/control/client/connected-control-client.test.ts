/*
 * Exercises the control client over its whole life with a lease: admission, renewal, activation,
 * commands and release, against a practice cloud that is started anew before each test. The tests
 * share the variables `cloud` and `client`, which `start` fills. A test that needs a failure arms
 * it with `cloud.faults.break` before it makes the request, either with a status or with a
 * function that alters the cloud's own reply. Admission errors are also passed through the
 * description for the operator, so both the error kinds and the resulting codes are covered.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import {
  admissionTo,
  DEVICE_ID,
  firstShowOf,
  takeThePhones,
} from "../../../../tests/builders/practice-station";
import type { Fault } from "../../../../tools/practice-cloud/faults";
import { type PracticeCloud, startPracticeCloud } from "../../../../tools/practice-cloud/practice-cloud";
import { createSigningKey } from "../../../../tools/sample-show/signing-key";
import { buildConnectedControlCommand } from "../protocol/control-command";
import type { ConnectedControlLease } from "../protocol/lease-records";
import { describeConnectedControlAdmissionFailure } from "./admission-failure";
import { ConnectedControlClient } from "./connected-control-client";
import type { LeaseAdmission } from "./lease-admission";

/**
 * Created once and handed to each practice cloud, including the second one that a test starts for
 * itself.
 */
const signingKey = createSigningKey();

/**
 * Assigned only when `start` runs. The `test.each` tables are evaluated before that, so their rows
 * must not read it directly.
 */
let cloud: PracticeCloud;
let client: ConnectedControlClient;

/**
 * Overwrites `cloud` without closing the previous one, so a test that calls this again must close
 * the running cloud first. Two targets are needed to show that a command reaches one and spares
 * the other. The timeout of one second keeps the test with a hanging reply short.
 */
async function start(options: { readonly isOld?: boolean } = {}): Promise<void> {
  cloud = await startPracticeCloud({ signingKey, targetCount: 2, ...options });
  client = new ConnectedControlClient({ apiBaseUrl: cloud.apiBaseUrl, timeoutMs: 1000 });
}

// Refusals found by the client are logged as warnings. The spy keeps them out of the test output
// and lets a test check the logged text.
beforeEach(async () => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  await start();
});
afterEach(async () => {
  vi.restoreAllMocks();
  // Closes the cloud that the variable holds now, which may be the second one of a test.
  await cloud.close();
});

/**
 * Reads the state afresh on each call: first the lease the service holds for the show, then the
 * operator of each target's channels. With two targets this gives three entries, and null stands
 * for no lease.
 */
const heldLeases = () => [
  cloud.leases.current(firstShowOf(cloud).scope),
  ...cloud.targets.flat().map(({ operator }) => operator),
];

test("a lease is acquired, renewed and released on the service and on both targets", async () => {
  const lease = await takeThePhones(cloud, client);
  expect(heldLeases()).toEqual(Array(3).fill(expect.objectContaining({ leaseId: lease.lease.leaseId })));
  const renewed = await client.renewLease(lease, DEVICE_ID);
  expect(renewed.lease.leaseId).toBe(lease.lease.leaseId);
  for (const target of renewed.targets) await client.release(target, renewed);
  expect(heldLeases()).toEqual([null, null, null]);
  // The target has already forgotten this lease, and the second release must still resolve.
  await client.release(renewed.targets[0] ?? "", renewed);
});

test("a wrong password, another operator and an old service are reported differently", async () => {
  // Turns the rejection into a value, so that one call gives the code the operator would see for a
  // changed admission.
  const codeOf = async (change: Partial<LeaseAdmission>) => {
    const error = await client.acquireLease(admissionTo(cloud, change)).catch((thrown) => thrown);
    return describeConnectedControlAdmissionFailure(error, "lease");
  };
  // The diagnostic code joins the prefix, the connect stage `lease`, the error's stage
  // `lease_admission`, its kind and `HTTP_401`, all in upper case. That is why LEASE appears
  // twice.
  expect(await codeOf({ password: "Earnest" })).toEqual({
    code: "doz_unlock_failed",
    diagnosticCode: "DODAZEZEV_DOZ_LEASE_LEASE_ADMISSION_INVALID_CREDENTIAL_HTTP_401",
  });
  // Another operator now holds the show. Without permission to replace, the admission is refused;
  // the default admission takes the phones back and says so in `replacedExisting`.
  cloud.takeOver(firstShowOf(cloud));
  expect(await codeOf({ replaceExisting: false })).toMatchObject({ code: "control_replaced" });
  expect((await client.acquireLease(admissionTo(cloud))).lease.replacedExisting).toBe(true);

  // Must come before `start`, because `afterEach` can reach only the cloud that `start` stores
  // last.
  await cloud.close();
  await start({ isOld: true });
  // An old service would always replace the other operator, so with `replaceExisting: false` the
  // client doesn't repeat the request in the old form and the refusal stands.
  expect(await codeOf({ replaceExisting: false })).toMatchObject({ code: "control_unavailable" });
  const lease = await takeThePhones(cloud, client);
  expect(lease.lease.controlProtocol).toBeUndefined();
});

const withBody = (status: number, json: object): Fault => ({ status, json });

// A row without `mayCheckHere` expects that `offlineAdmissionAllowed` is absent, not false. The
// pairs of similar rows mark the borders: the wrong-password message counts only with status 401,
// and a required protocol of 3 isn't recognised, so that 409 is read as a plain conflict.
test.each<{ name: string; fault: Fault; code: string; mayCheckHere?: boolean }>([
  {
    name: "a 401 without a message",
    fault: { status: 401 },
    code: "control_unavailable",
  },
  {
    name: "a 403 with the message for a wrong password",
    fault: withBody(403, { message: "Invalid DOZ credentials." }),
    code: "control_unavailable",
  },
  {
    name: "a session that was ended elsewhere",
    fault: withBody(403, { code: "PROJECTOR_DODAZEZEV_SESSION_REVOKED" }),
    code: "cloud_not_connected",
  },
  {
    name: "a service that requires a newer program",
    fault: withBody(409, { code: "app_update_required", minimumControlProtocol: 2 }),
    code: "app_update_required",
  },
  {
    name: "a service that requires an unknown protocol",
    fault: withBody(409, { code: "app_update_required", minimumControlProtocol: 3 }),
    code: "control_replaced",
  },
  ...[400, 402, 422, 426].map((status) => ({
    name: `a refusal with status ${status}`,
    fault: { status },
    code: "control_unavailable",
  })),
  {
    name: "a conflict without a reason",
    fault: { gateway: { status: 409 } },
    code: "control_replaced",
  },
  {
    name: "a gateway whose server is unavailable",
    fault: { status: 503 },
    code: "control_unavailable",
    mayCheckHere: true,
  },
  { name: "a server that fails", fault: { status: 500 }, code: "control_unavailable", mayCheckHere: true },
  { name: "a removed show", fault: { status: 404 }, code: "control_unavailable", mayCheckHere: true },
  { name: "a deleted show", fault: { status: 410 }, code: "control_unavailable", mayCheckHere: true },
  {
    name: "an incomplete reply",
    fault: { hangsInBody: true },
    code: "control_unavailable",
    mayCheckHere: true,
  },
  { name: "a lost reply", fault: { losesReply: true }, code: "control_unavailable", mayCheckHere: true },
])("$name: $code", async ({ fault, code, mayCheckHere }) => {
  cloud.faults.break("lease_admission", fault);
  const error = await client.acquireLease(admissionTo(cloud)).catch((thrown) => thrown);
  const answer = describeConnectedControlAdmissionFailure(error, "lease");
  expect(answer.code).toBe(code);
  expect(answer.offlineAdmissionAllowed).toBe(mayCheckHere);
});

test("an invalid admission isn't sent, and its values aren't logged", async () => {
  // Three things are wrong here: the job isn't a GUID, the password is blank, and an admission ID
  // comes without `replaceExisting`.
  const error = await client
    .acquireLease(admissionTo(cloud, { jobId: "job", password: " ", replaceExisting: undefined }))
    .catch((thrown) => thrown);
  expect(error).toMatchObject({ kind: "invalid_response", stage: "lease_admission" });
  // The names appear in the order of the client's rules, and neither "job" nor the password is in
  // the text.
  expect(console.warn).toHaveBeenCalledExactlyOnceWith(
    "[dodazezev-control] DOZ lease request shape rejected fields=job_id,doz_password_shape,admission_contract",
  );
  expect(cloud.requests).toEqual([]);
});

type AdmissionReply = { readonly lease: object };

// `own` is the reply the cloud would have sent, so each row spoils a single property. Rows without
// `kind` expect `transient`; only the foreign target gives `invalid_response`, which comes from
// the address check.
test.each<{ name: string; change: (own: AdmissionReply) => object; kind?: string }>([
  { name: "for another attempt", change: (own) => ({ ...own, admissionId: crypto.randomUUID() }) },
  { name: "for another revision", change: (own) => ({ ...own, sourceRevisionId: "0".repeat(64) }) },
  { name: "with an unknown key", change: (own) => ({ ...own, more: 1 }) },
  {
    name: "without a revision of the script",
    // A property that is undefined disappears when the reply is written as JSON.
    change: ({ lease, ...own }) => ({ ...own, lease: { ...lease, contentRevision: undefined } }),
  },
  {
    name: "with a target on another host",
    change: (own) => ({ ...own, targets: ["https://elsewhere.test/control-channel"] }),
    kind: "invalid_response",
  },
])("refuses a lease $name", async ({ change, kind = "transient" }) => {
  cloud.faults.break("lease_admission", { json: change });
  await expect(client.acquireLease(admissionTo(cloud))).rejects.toMatchObject({ kind });
});

// The lease comparison in `renewLease` rules out a new generation and a takeover. The changed
// revision is caught by the protocol binding, which compares the answer with the lease held so
// far.
test.each<{ name: string; change: object }>([
  { name: "another generation", change: { generation: 9 } },
  { name: "another revision of the script", change: { contentRevision: 2 } },
  { name: "a takeover", change: { replacedExisting: true } },
])("a renewal never brings $name", async ({ change }) => {
  const lease = await takeThePhones(cloud, client);
  cloud.faults.break("lease_renewal", {
    json: (own: AdmissionReply) => ({ ...own, lease: { ...own.lease, ...change } }),
  });
  await expect(client.renewLease(lease, DEVICE_ID)).rejects.toMatchObject({
    kind: "transient",
    stage: "lease_renewal",
  });
});

// The rows sit on both sides of each limit: three answers with 503 are survived and a fourth is
// not, while for 500 the limit is one.
test.each([
  { status: 503, times: 3, succeeds: true },
  { status: 503, times: 4, succeeds: false },
  { status: 500, times: 1, succeeds: true },
  { status: 500, times: 2, succeeds: false },
])(
  "an activation on two targets that meets $status $times times succeeds: $succeeds",
  async ({ succeeds, ...fault }) => {
    // `succeeds` has been taken out, so only the status and the number of times reach the fault.
    cloud.faults.break("lease_activation", fault);
    const result = await takeThePhones(cloud, client).then(
      () => true,
      () => false,
    );
    expect(result).toBe(succeeds);
  },
);

/**
 * Builds a command that shows the line at `index`; an index past the end gives a null `lineId`.
 * The caller chooses the sequence number, so a test can also send an outdated one.
 */
function command(lease: ConnectedControlLease, publishSequence: number, index: number) {
  const lineId = firstShowOf(cloud).newest.lines[index]?.lineId ?? null;
  const input = { index, lineId, payload: { active: true } };
  return buildConnectedControlCommand({
    lease,
    appliedRevision: null,
    type: "show_live",
    input,
    publishSequence,
  });
}

test("a command only moves the phones of its own target", async () => {
  const lease = await takeThePhones(cloud, client);
  // The phones must be connected before the command is published, since the first one is expected
  // to have seen nothing but the opening text.
  const phones = cloud.targets.map(([channel]) => channel?.openPhone("de"));
  await client.publish(lease.targets[1] ?? "", lease, command(lease, 1, 3));
  expect(phones[0]?.shown).toEqual(["The show has not begun."]);
  expect(phones[1]?.shown.at(-1)).toContain(firstShowOf(cloud).newest.lines[3]?.texts.de);
});

test("a refused command reports why, and a lost lease is reported differently", async () => {
  const lease = await takeThePhones(cloud, client);
  const [target = ""] = lease.targets;
  // Sequence 2 is accepted first, which makes the following command with sequence 1 outdated.
  await client.publish(target, lease, command(lease, 2, 0));
  await expect(client.publish(target, lease, command(lease, 1, 0))).rejects.toMatchObject({
    kind: "command_conflict",
    commandCode: "operator_command_superseded",
    currentContentRevision: null,
  });
  // Sequence 3 is in order, so only the revision can be the reason: the command names 2 and the
  // service has 1.
  await expect(
    client.publish(target, lease, { ...command(lease, 3, 0), contentRevision: 2 }),
  ).rejects.toMatchObject({ commandCode: "content_revision_conflict", currentContentRevision: 1 });
  cloud.takeOver(firstShowOf(cloud));
  // Sequence 4 is in order too, so this refusal comes from the takeover.
  await expect(client.publish(target, lease, command(lease, 4, 0))).rejects.toMatchObject({
    kind: "lease_replaced",
    httpStatus: 409,
  });
});

test("an acknowledgement of another command is refused", async () => {
  const lease = await takeThePhones(cloud, client);
  // The reply reports success but acknowledges sequence 7, while the command sent below has
  // sequence 1.
  cloud.faults.break("command", {
    json: (own: { acknowledged: object }) => ({
      ...own,
      acknowledged: { ...own.acknowledged, publishSequence: 7 },
    }),
  });
  const published = client.publish(lease.targets[0] ?? "", lease, command(lease, 1, 0));
  await expect(published).rejects.toMatchObject({ kind: "transient", stage: "publish" });
});
