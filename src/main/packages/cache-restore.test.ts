/*
 * Checks how a failed restore of the cached show is reported and when it is tried again. The
 * error's class and code decide both: they select the result for the operator, and only some
 * failures are worth a retry at the start. The retry tests pass their own `wait`, which returns at
 * once and records the requested delays, so no real time passes.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { SecureStorageUnavailableError } from "../secrets/secret-storage";
import { EncryptedPackageStoreError } from "./cache/encrypted-package-store-error";
import {
  cacheRestoreFailureResult,
  recoverUnavailableCacheInBackground,
  restoreWithUnavailableRetry,
} from "./cache-restore";
import { ShowPackageVerificationError } from "./verification/show-package-verification-error";

const storeError = (code: EncryptedPackageStoreError["code"]) => new EncryptedPackageStoreError(code, "");
const verificationError = (code: ShowPackageVerificationError["code"]) =>
  new ShowPackageVerificationError(code, "");

beforeEach(() => {
  vi.spyOn(console, "warn").mockReturnValue();
});
afterEach(() => {
  vi.restoreAllMocks();
});

test.each([
  {
    error: storeError("app_update_required"),
    code: "app_update_required",
    failure: "APP_UPDATE_REQUIRED",
    logged: "app_update_required",
  },
  {
    error: verificationError("package_expired"),
    code: "package_expired",
    failure: "EXPIRED",
    logged: "package_expired",
  },
  {
    error: verificationError("package_clock_rollback"),
    code: "package_invalid",
    failure: "INVALID",
    logged: "package_clock_rollback",
  },
  {
    error: storeError("cache_payload_missing"),
    code: "package_invalid",
    failure: "INVALID",
    logged: "cache_payload_missing",
  },
  {
    error: storeError("secure_storage_unavailable"),
    code: "local_storage_failed",
    failure: "UNAVAILABLE",
    logged: "secure_storage_unavailable",
  },
  {
    error: new Error("EIO: /home/operator"),
    code: "local_storage_failed",
    failure: "UNAVAILABLE",
    logged: "unclassified",
  },
])("a cache that fails with $logged returns $code", ({ error, code, failure, logged }) => {
  expect(cacheRestoreFailureResult(error)).toEqual({
    ok: false,
    code,
    diagnosticCode: `DODAZEZEV_CACHE_RESTORE_${failure}`,
  });
  // The log keeps the exact code where the result is coarser: a clock rollback and a missing
  // payload both return `package_invalid`. An unknown error is logged without its message, which
  // may contain a path, as in the last row.
  expect(console.warn).toHaveBeenCalledWith(`[dodazezev-cache] restore failed code=${logged}`);
});

test.each([
  { name: "a storage failure is retried", error: new Error("EIO"), waits: [300, 600] },
  { name: "an expired show is not", error: verificationError("package_expired"), waits: [] },
  {
    name: "a keyring that waits for its password is not",
    error: new SecureStorageUnavailableError("timeout"),
    waits: [],
  },
])("at the start $name", async ({ error, waits }) => {
  const wait = vi.fn(async (_ms: number) => undefined);
  await expect(restoreWithUnavailableRetry(() => Promise.reject(error), wait)).rejects.toBe(error);
  // The delays are 300 * 2 ** 0 = 300 and 300 * 2 ** 1 = 600. The third failure is thrown without
  // another wait.
  expect(wait.mock.calls).toEqual(waits.map((ms) => [ms]));
});

test("in the background the cache is tried six times, but not after another show was opened", async () => {
  let attemptsUntilOpen = Number.POSITIVE_INFINITY;
  const restore = vi.fn(async () => undefined);
  const wait = vi.fn(async (_ms: number) => undefined);
  // Counts the waits so far, so another show can be "opened" during a chosen wait. With infinity
  // it never is.
  const isUnavailable = () => wait.mock.calls.length < attemptsUntilOpen;
  await recoverUnavailableCacheInBackground(isUnavailable, restore, wait);
  // The delay grows by 2000 per attempt up to 5000, so the third is 5000 and not 6000.
  expect(wait.mock.calls.flat()).toEqual([2000, 4000, 5000, 5000, 5000, 5000]);
  expect(restore).toHaveBeenCalledTimes(6);

  restore.mockClear();
  // Also resets the count that `isUnavailable` reads. Otherwise the second run would end before
  // its first attempt.
  wait.mockClear();
  attemptsUntilOpen = 2;
  await recoverUnavailableCacheInBackground(isUnavailable, restore, wait);
  // After the first wait 1 < 2, so the cache is restored. During the second wait the count reaches
  // 2, and the loop ends before another restore could replace the opened show.
  expect(restore).toHaveBeenCalledTimes(1);
});
