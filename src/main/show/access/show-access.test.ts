import { createHash } from "node:crypto";
import { inspect } from "node:util";
import { isReportableDodazezevFailure } from "@lanternquill/projection-core/support/diagnostics-report";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { ControlSessionDouble, importedShow } from "../../../../tests/builders/running-show";
import { supportCodeIn } from "../../diagnostics/console-observer";
import type { ImportedPackage } from "../../packages/imported-package";
import type { OfflineAdmissionVerifier } from "../../packages/offline-admission-verifier";
import type { ControlAdmission, ControlAnswer } from "../services/control-session";
import { DozShowAccess } from "./show-access";

const PASSWORD = "the rest is silence";
const ADMITTED: ControlAnswer = { ok: true };
const OUT_OF_REACH: ControlAnswer = { ok: false, code: "control_unavailable", offlineAdmissionAllowed: true };
const SIGNED_OUT: ControlAnswer = { ok: false, code: "cloud_not_connected" };
const REFUSED: ControlAnswer = {
  ok: false,
  code: "doz_unlock_failed",
  diagnosticCode: "DODAZEZEV_DOZ_LEASE",
};
const TOO_OLD: ControlAnswer = { ok: false, code: "app_update_required" };
const REPLACED: ControlAnswer = { ok: false, code: "control_replaced" };

function verifierOf(password: string): OfflineAdmissionVerifier {
  const digest = (text: string) => createHash("sha256").update(text).digest("hex");
  const salt = "00c0ffee";
  return { algorithm: "sha256-salted-sha256-v1", salt, hash: digest(salt + digest(password)) };
}

/** Answers with `answer`. If that is null, the answer is given by `finish`. */
class Connection extends ControlSessionDouble {
  answer: ControlAnswer | null = ADMITTED;
  readonly asked: (ControlAdmission & { readonly password: string })[] = [];
  readonly #waiting: ((answer: ControlAnswer) => void)[] = [];

  override requiresUnlock = () => this.status !== "connected";
  override connect: ControlSessionDouble["connect"] = (_show, password, admission) => {
    this.asked.push({ ...admission, password });
    return new Promise((resolve) => {
      if (this.answer) resolve(this.answer);
      else this.#waiting.push(resolve);
    });
  };

  async finish(answer: ControlAnswer): Promise<void> {
    this.#waiting.shift()?.(answer);
    await settle();
  }
}

/** A computer with an open, locked show. The cloud can be reached. */
class Station {
  readonly connection = new Connection();
  isOnline = true;
  isValid = true;
  isReady = true;
  account: string | null = "operator";
  isAccountLocked = false;
  isLive = false;
  verifier: OfflineAdmissionVerifier | null = verifierOf(PASSWORD);
  persist = async () => true;

  readonly access = new DozShowAccess({
    control: () => this.connection,
    show: () => ({ jobId: "job", packageId: "package", sourceRevisionId: "revision", packageCreatedAt: "" }),
    ready: () => this.isReady,
    packageValid: () => this.isValid,
    offlineVerifier: () => this.verifier,
    cloudOnline: () => this.isOnline,
    accountIdentity: () => this.account,
    accountLocked: () => this.isAccountLocked,
    showLive: () => this.isLive,
    changed: () => undefined,
    persist: () => this.persist(),
    whenPersisted: () => new Promise(() => undefined),
  });

  constructor() {
    this.connection.status = "disconnected";
    this.access.activate(importedShow());
  }

  /** Unlocks the show while the cloud can't be reached, so the phones aren't connected yet. */
  async unlockOffline(): Promise<void> {
    this.connection.answer = OUT_OF_REACH;
    await this.access.unlock(PASSWORD);
    this.connection.asked.length = 0;
  }
}

const withReceipt = (imported: ImportedPackage): ImportedPackage => ({
  ...imported,
  recoveryState: { ...imported.recoveryState, dozAdmitted: true },
});
const otherShow = () => importedShow("0d9c8b7a-6f5e-4d3c-8b2a-190817263544");

const settle = () => vi.advanceTimersByTimeAsync(0);
const MINUTE = 60_000;

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, "warn").mockReturnValue();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test.each([
  { name: "the cloud accepts it", answer: ADMITTED, code: "ok", status: "admitted" },
  { name: "the cloud refuses it", answer: REFUSED, code: "doz_unlock_failed", status: "locked" },
  { name: "the cloud can't be reached", answer: OUT_OF_REACH, code: "ok", status: "offline_resume" },
  { name: "no account is signed in", answer: SIGNED_OUT, code: "ok", status: "offline_resume" },
])("the right password when $name", async ({ answer, code, status }) => {
  const { access, connection } = new Station();
  connection.answer = answer;
  await expect(access.unlock(PASSWORD)).resolves.toMatchObject({ code });
  expect(access.snapshot()).toBe(status);
  expect(access.allowsLocal()).toBe(status !== "locked");
  expect(access.durableReceiptHeld()).toBe(status !== "locked");
});

test.each<{ readonly name: string; readonly change: Partial<Station>; readonly result: object }>([
  { name: "an expired package", change: { isValid: false }, result: { code: "package_expired" } },
  {
    name: "a show without a verifier, and no network",
    change: { isOnline: false, verifier: null },
    result: {
      code: "cloud_not_connected",
      diagnosticCode: "DODAZEZEV_DOZ_OFFLINE_ADMISSION_UNAVAILABLE",
    },
  },
])("$name cannot be unlocked", async ({ change, result }) => {
  const { access } = Object.assign(new Station(), change);
  await expect(access.unlock(PASSWORD)).resolves.toEqual({ ok: false, ...result });
  expect(access.allowsLocal()).toBe(false);
});

test("a mistyped password isn't logged as a failure", async () => {
  const { access, connection } = new Station();
  connection.answer = {
    ok: false,
    code: "doz_unlock_failed",
    diagnosticCode: "DODAZEZEV_DOZ_LEASE_LEASE_ADMISSION_INVALID_CREDENTIAL_HTTP_401",
  };
  await access.unlock("wrong");
  expect(console.warn).toHaveBeenCalledWith(
    expect.stringContaining("[dodazezev-control] DOZ unlock failed code="),
  );
  const codes = vi.mocked(console.warn).mock.calls.map(([line]) => supportCodeIn(line));
  expect(codes).toHaveLength(1);
  expect(isReportableDodazezevFailure("failed", codes[0] ?? "DODAZEZEV_FAILED")).toBe(false);
});

test("after five wrong passwords within a minute, not even the right one is accepted", async () => {
  const station = Object.assign(new Station(), { isOnline: false });
  for (let attempt = 0; attempt < 5; attempt += 1) {
    await expect(station.access.unlock("wrong")).resolves.toMatchObject({
      diagnosticCode: "DODAZEZEV_DOZ_OFFLINE_PASSWORD_MISMATCH",
    });
  }
  await expect(station.access.unlock(PASSWORD)).resolves.toMatchObject({
    diagnosticCode: "DODAZEZEV_DOZ_OFFLINE_ATTEMPTS_LIMITED",
  });
  await vi.advanceTimersByTimeAsync(MINUTE);
  await expect(station.access.unlock(PASSWORD)).resolves.toMatchObject({ ok: true });
});

test("if the cloud doesn't answer, the show is unlocked after a moment, and the phones follow later", async () => {
  const { access, connection } = new Station();
  connection.answer = null;
  const unlocked = access.unlock(PASSWORD);
  await vi.advanceTimersByTimeAsync(1000);
  await expect(unlocked).resolves.toMatchObject({ ok: true });
  expect([access.snapshot(), access.allowsLocal()]).toEqual(["offline_resume", true]);

  await vi.advanceTimersByTimeAsync(5000);
  await connection.finish(ADMITTED);
  expect(access.snapshot()).toBe("admitted");
  expect(connection.asked).toHaveLength(1);
});

test.each<{
  readonly name: string;
  readonly isLive?: boolean;
  readonly answer: ControlAnswer;
  readonly status: string;
}>([
  { name: "a refusal locks the show again", answer: REFUSED, status: "locked" },
  { name: "so does a version that is too old", answer: TOO_OLD, status: "locked" },
  { name: "a refusal doesn't stop a live show", isLive: true, answer: REFUSED, status: "offline_resume" },
  { name: "a failure changes nothing", answer: OUT_OF_REACH, status: "offline_resume" },
])("if the cloud answers after the show was unlocked, $name", async ({ isLive = false, answer, status }) => {
  const station = new Station();
  const { access, connection } = station;
  connection.answer = null;
  const receipts: boolean[] = [];
  station.persist = async () => {
    receipts.push(access.durableReceiptHeld());
    return true;
  };
  const unlocked = access.unlock(PASSWORD);
  await vi.advanceTimersByTimeAsync(1000);
  await expect(unlocked).resolves.toMatchObject({ ok: true });
  station.isLive = isLive;
  await connection.finish(answer);
  const isLocked = status === "locked";
  expect([access.snapshot(), receipts.at(-1)]).toEqual([status, !isLocked]);
  expect(access.lateRefusal()).toEqual(isLocked ? answer : null);
  // Otherwise, a console page that is loaded again would ask for the password in the live show.
  const isStarted = access.startLocalOnly();
  await vi.advanceTimersByTimeAsync(2000);
  expect([await isStarted, access.lateRefusal()]).toEqual([true, null]);
});

test("a refusal that arrives while the receipt is being saved is the result of the unlock", async () => {
  const station = new Station();
  const { access, connection } = station;
  connection.answer = null;
  station.persist = () => new Promise((resolve) => setTimeout(resolve, 500, true));
  const unlocked = access.unlock(PASSWORD);
  await vi.advanceTimersByTimeAsync(1200);
  await connection.finish(REFUSED);
  await vi.advanceTimersByTimeAsync(500);
  await expect(unlocked).resolves.toEqual(REFUSED);
  expect(access.snapshot()).toBe("locked");
});

test("a password that is wrong on this computer is only refused by the cloud", async () => {
  const { access, connection } = new Station();
  connection.answer = null;
  const unlocked = access.unlock("wrong");
  await vi.advanceTimersByTimeAsync(5000);
  expect(access.unlockPending()).toBe(true);
  await connection.finish(REFUSED);
  await expect(unlocked).resolves.toMatchObject({ code: "doz_unlock_failed" });
  expect(access.snapshot()).toBe("locked");
});

test("during the first unlock, the show can't be run until the receipt is saved", async () => {
  const station = new Station();
  let finishWrite = (_isWritten: boolean) => {};
  station.persist = () =>
    new Promise((resolve) => {
      finishWrite = resolve;
    });
  const unlocked = station.access.unlock(PASSWORD);
  await settle();
  expect(station.access.snapshot()).toBe("admitted");
  expect(station.access.allowsLocal()).toBe(false);
  finishWrite(false);
  await expect(unlocked).resolves.toMatchObject({ ok: true });
  expect(station.access.allowsLocal()).toBe(true);
});

test.each<{
  readonly name: string;
  readonly interrupt: (station: Station) => unknown;
  readonly answer: ControlAnswer;
  readonly code: string;
}>([
  { name: "a cancel", interrupt: ({ access }) => access.cancel(), answer: ADMITTED, code: "cancelled" },
  { name: "an End", interrupt: ({ access }) => access.end(), answer: ADMITTED, code: "cancelled" },
  {
    name: "another show",
    interrupt: ({ access }) => access.activate(otherShow()),
    answer: ADMITTED,
    code: "cancelled",
  },
  {
    name: "another account",
    interrupt: (station) => {
      station.account = "understudy";
      station.access.reconcileCloudRecovery();
    },
    answer: REFUSED,
    code: "cancelled",
  },
  {
    name: "another operator with the phones",
    interrupt: ({ access, connection }) => {
      connection.status = "replaced";
      access.reconcileCloudRecovery();
    },
    answer: REPLACED,
    code: "control_replaced",
  },
])("$name ends an unlock, and the next one succeeds", async ({ interrupt, answer, code }) => {
  const station = new Station();
  const { access, connection } = station;
  connection.answer = null;
  const unlocked = access.unlock(PASSWORD);
  expect(access.unlockPending()).toBe(true);
  await expect(access.unlock(PASSWORD)).resolves.toMatchObject({ code: "not_ready" });

  await interrupt(station);
  expect(access.unlockPending()).toBe(false);
  await connection.finish(answer);
  await expect(unlocked).resolves.toMatchObject({ ok: false, code });
  expect(access.snapshot()).toBe("locked");

  connection.status = "disconnected";
  connection.answer = ADMITTED;
  await expect(access.unlock(PASSWORD)).resolves.toMatchObject({ ok: true });
});

test("a password is accepted although the account expires during the unlock", async () => {
  const station = new Station();
  const { access, connection } = station;
  connection.answer = null;
  const unlocked = access.unlock(PASSWORD);
  station.account = null;
  access.reconcileCloudRecovery();
  await connection.finish(SIGNED_OUT);
  await expect(unlocked).resolves.toMatchObject({ ok: true });
  expect(access.snapshot()).toBe("offline_resume");
});

test("an earlier connection attempt that still hangs doesn't affect the next unlock", async () => {
  const station = new Station();
  const { access, connection } = station;
  await station.unlockOffline();
  connection.answer = null;
  await vi.advanceTimersByTimeAsync(2000);
  expect(connection.asked).toHaveLength(1);

  connection.answer = SIGNED_OUT;
  await expect(access.unlock(PASSWORD)).resolves.toMatchObject({ ok: true });
  expect(access.unlockPending()).toBe(false);
});

test("after a restart during a show, only the phones need the password", () => {
  const { access } = new Station();
  access.activate(withReceipt(otherShow()));
  expect(access.snapshot()).toBe("offline_resume");
  expect(access.allowsLocal()).toBe(true);
  expect(access.prepareGoLive()).toBe("password");
});

test("the operator stays admitted when the same show is opened again, but not for another one", async () => {
  const { access } = new Station();
  await access.unlock(PASSWORD);
  access.activate(withReceipt(importedShow()));
  expect(access.snapshot()).toBe("admitted");
  access.activate(otherShow());
  expect(access.snapshot()).toBe("locked");
});

test("the phones are reconnected in the background, but never taken from another operator", async () => {
  const station = new Station();
  const { access, connection } = station;
  await station.unlockOffline();
  station.isOnline = false;
  access.reconcileCloudRecovery();
  await vi.advanceTimersByTimeAsync(MINUTE);
  const triesWithoutNetwork = connection.asked.length;

  station.isOnline = true;
  connection.answer = ADMITTED;
  access.reconcileCloudRecovery();
  await vi.advanceTimersByTimeAsync(1200);
  expect(triesWithoutNetwork).toBe(0);
  expect(connection.asked).toMatchObject([
    { password: PASSWORD, replaceExisting: false, allowLegacyAdmission: false },
  ]);
  expect(access.snapshot()).toBe("admitted");
});

test("phones that can't be connected while the script is being replaced are connected after it", async () => {
  const station = new Station();
  const { connection } = station;
  await station.unlockOffline();
  connection.answer = ADMITTED;
  station.isReady = false;
  await vi.advanceTimersByTimeAsync(MINUTE);
  expect(connection.asked).toHaveLength(0);
  station.isReady = true;
  await vi.advanceTimersByTimeAsync(MINUTE);
  expect(connection.asked).toHaveLength(1);
});

test("a password that was given before the sign-in connects the phones with the first account only", async () => {
  const station = Object.assign(new Station(), { isOnline: false, account: null });
  const { access, connection } = station;
  await access.unlock(PASSWORD);
  Object.assign(station, { isOnline: true, account: "operator" });
  access.reconcileCloudRecovery();
  await vi.advanceTimersByTimeAsync(1200);
  expect(connection.asked).toMatchObject([{ password: PASSWORD, replaceExisting: false }]);

  Object.assign(station, { account: "understudy" });
  access.reconcileCloudRecovery();
  expect(access.prepareGoLive()).toBe("password");
});

test("a password that was given without a network reconnects phones whose lease was lost", async () => {
  const station = Object.assign(new Station(), { isOnline: false });
  const { access, connection } = station;
  connection.hasTerminalAuthorityFailure = () => true;
  connection.onDisconnect = async () => {
    connection.hasTerminalAuthorityFailure = () => false;
  };
  await access.unlock(PASSWORD);
  station.isOnline = true;
  access.reconcileCloudRecovery();
  await vi.advanceTimersByTimeAsync(1200);
  expect(connection.asked).toMatchObject([{ password: PASSWORD, replaceExisting: false }]);
});

test("connected phones aren't connected again", async () => {
  const station = Object.assign(new Station(), { isOnline: false });
  const { access, connection } = station;
  connection.status = "connected";
  await access.unlock(PASSWORD);
  station.isOnline = true;
  access.reconcileCloudRecovery();
  await vi.advanceTimersByTimeAsync(MINUTE);
  expect(connection.asked).toEqual([]);
});

test.each([
  { name: "has expired", account: null },
  { name: "was replaced by another one", account: "understudy" },
])("the phones follow until the end of the show, although the account $name", async ({ account }) => {
  const station = new Station();
  const { access, connection } = station;
  await access.unlock(PASSWORD);
  connection.status = "connected";
  connection.onDisconnect = async () => {
    connection.status = "disconnected";
  };
  Object.assign(station, { isAccountLocked: true, account });
  access.reconcileCloudRecovery();
  expect(connection.status).toBe("connected");

  station.isAccountLocked = false;
  access.reconcileCloudRecovery();
  expect(connection.status).toBe("disconnected");
  expect(access.prepareGoLive()).toBe("password");
});

test.each([
  { name: "six times while the cloud can't be reached", answer: OUT_OF_REACH, tries: 6 },
  { name: "once when the cloud refuses the password", answer: REFUSED, tries: 1 },
])("connecting the phones is tried $name, then the password is cleared", async ({ answer, tries }) => {
  const station = new Station();
  await station.unlockOffline();
  station.connection.answer = answer;
  await vi.advanceTimersByTimeAsync(10 * MINUTE);
  expect(station.connection.asked).toHaveLength(tries);
  expect(station.access.prepareGoLive()).toBe("password");
  expect(station.access.allowsLocal()).toBe(true);
});

test("the next performance connects the phones with the same password", async () => {
  const { access, connection } = new Station();
  await access.unlock(PASSWORD);
  connection.status = "connected";
  expect(access.prepareGoLive()).toBe("ready");
  await expect(access.end()).resolves.toBe(true);
  connection.status = "offline";
  await vi.advanceTimersByTimeAsync(10 * MINUTE);
  expect(connection.asked).toHaveLength(1);

  expect(access.prepareGoLive()).toBe("connecting");
  const [first, second] = connection.asked;
  expect(second).toMatchObject({ password: PASSWORD, replaceExisting: false });
  expect(second?.admissionId).not.toBe(first?.admissionId);

  // Another operator may hold the phones, and Go Live needn't wait for that one.
  connection.waitsForOldLease = () => true;
  expect(access.prepareGoLive()).toBe("password");
});

test("after the end of the show, the phones aren't connected again", async () => {
  const station = new Station();
  const { access, connection } = station;
  await station.unlockOffline();
  await access.end();
  access.reconcileCloudRecovery();
  await vi.advanceTimersByTimeAsync(10 * MINUTE);
  expect(connection.asked).toEqual([]);
});

test.each([
  { name: "a valid package leaves the operator admitted", isValid: true, status: "offline_resume" },
  { name: "an expired package locks the show", isValid: false, status: "locked" },
])("after the end of the show, $name", async ({ isValid, status }) => {
  const station = new Station();
  await station.access.unlock(PASSWORD);
  station.isValid = isValid;
  await expect(station.access.end()).resolves.toBe(true);
  expect(station.access.snapshot()).toBe(status);
  expect(station.access.durableReceiptHeld()).toBe(isValid);
});

test("if the end of the show can't be saved, the show is blocked until it is", async () => {
  const station = new Station();
  const { access } = station;
  await access.unlock(PASSWORD);
  station.persist = async () => false;
  await expect(access.end()).resolves.toBe(false);
  expect(access.endRecoveryFailed()).toBe(true);
  expect(access.allowsLocal()).toBe(false);
  expect(() => access.activate(otherShow())).toThrow("End Show cleanup is pending.");

  station.persist = async () => true;
  await expect(access.end()).resolves.toBe(true);
  expect(access.allowsLocal()).toBe(true);
});

test("the next performance can start although the phones haven't confirmed the end of the last one", async () => {
  const station = new Station();
  const { access, connection } = station;
  await access.unlock(PASSWORD);
  connection.status = "connected";
  connection.endShow = vi.fn(() => new Promise<boolean>(() => undefined));
  connection.endBlocksMutation = () => true;
  void access.end();
  await settle();
  expect(access.prepareGoLive()).toBe("offline");
  // Cancels the dialog. The phones haven't received the end of the show yet.
  const disconnect = vi.spyOn(connection, "onDisconnect");
  await access.cancel();
  expect(disconnect).not.toHaveBeenCalled();

  await expect(access.unlock(PASSWORD)).resolves.toMatchObject({ ok: true });
  const started = access.startLocalOnly();
  await vi.advanceTimersByTimeAsync(1500);
  await expect(started).resolves.toBe(true);
  expect(access.allowsLocal()).toBe(true);
  expect(disconnect).toHaveBeenCalledOnce();
  // Otherwise the phones would show the last line of the old performance throughout the new one.
  expect(connection.endShow).toHaveBeenCalledTimes(2);

  // This performance can be ended, too, although the first end is still unconfirmed.
  station.persist = vi.fn(async () => true);
  void access.end();
  expect(station.persist).toHaveBeenCalledOnce();
});

test("after leaving the show, the password is needed again, also after a restart", async () => {
  const station = new Station();
  const { access } = station;
  await access.unlock(PASSWORD);
  const receipts: boolean[] = [];
  station.persist = async () => {
    receipts.push(access.durableReceiptHeld());
    return true;
  };
  await expect(access.leave()).resolves.toBe(true);
  expect(access.snapshot()).toBe("locked");
  expect(receipts).toEqual([false]);
  expect(access.prepareGoLive()).toBe("password");
});

test("a dead connection delays neither cancelling a start, nor a show without phones, nor leaving the show", async () => {
  const { access, connection } = new Station();
  await access.unlock(PASSWORD);
  connection.onDisconnect = () => new Promise(() => undefined);
  const isDone = vi.fn();
  for (const act of [() => access.cancel(), () => access.startLocalOnly(), () => access.leave()]) {
    void act().then(isDone);
    await vi.advanceTimersByTimeAsync(1000);
  }
  expect(isDone.mock.calls).toEqual([[undefined], [true], [true]]);
});

test("the password never appears in a log, or when the access is printed or stored", async () => {
  const station = new Station();
  await station.unlockOffline();
  await station.access.unlock("a wrong one");
  const seen = [
    inspect(station.access, { depth: null, showHidden: true }),
    JSON.stringify(station.access),
    inspect(vi.mocked(console.warn).mock.calls),
  ].join();
  expect(seen).toContain("PASSWORD_MISMATCH");
  expect(seen).not.toMatch(/silence|a wrong one/);
});
