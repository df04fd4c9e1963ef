/*
 * Passes the console lines of the real cache, package and control modules to
 * `structuredConsoleCode`. The patterns there must match the wording of these modules, so a change
 * on one side alone fails here. The spy on `console.warn` collects the lines, and `codeOf` reads
 * each of them.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { CloudAuthClientError } from "../cloud/cloud-auth-client-error";
import { recordFailure } from "../cloud/packages/cloud-sync-failure";
import { ConnectedControlClientError } from "../control/protocol/connected-control-client-error";
import { warnOfFailure } from "../control/protocol/control-request";
import { EncryptedPackageStoreError } from "../packages/cache/encrypted-package-store-error";
import { warnAndRethrow } from "../packages/cache/sealed-library";
import { cacheRestoreFailureResult } from "../packages/cache-restore";
import { ShowPackageVerificationError } from "../packages/verification/show-package-verification-error";
import { structuredConsoleCode } from "./structured-console-code";

const warn = vi.spyOn(console, "warn").mockReturnValue();

beforeEach(() => {
  warn.mockClear();
});

/**
 * Takes the area from the prefix of the line, such as "cache" from "[dodazezev-cache]".
 */
const codeOf = (line: string) => {
  const [, area = ""] = /^\[dodazezev-([a-z]+)\]/.exec(line) ?? [];
  return structuredConsoleCode(area, line);
};

/**
 * The message is a path, and the expected codes contain nothing of it.
 */
const systemError = (code: string) => Object.assign(new Error("/home/operator"), { code });
const storageError = new EncryptedPackageStoreError("secure_storage_unavailable", "");

// The codes are given without their DODAZEZEV_ prefix, and null means that the line results in
// none. A cause that isn't in `cacheCauses` becomes FAILED, as with E2BIG.
test.each<{ code: string | null; print: () => unknown }>([
  {
    code: "CACHE_METADATA_READ_ENOENT",
    print: () => warnAndRethrow("metadata_read")(systemError("ENOENT")),
  },
  {
    code: "CACHE_KEYCHAIN_DECRYPT_SECURE_STORAGE_UNAVAILABLE",
    print: () => warnAndRethrow("keychain_decrypt")(storageError),
  },
  { code: "CACHE_METADATA_READ_FAILED", print: () => warnAndRethrow("metadata_read")(systemError("E2BIG")) },
  { code: null, print: () => cacheRestoreFailureResult(new Error()) },
  { code: "PACKAGE_VERIFY_VERIFICATION", print: () => recordFailure(new Error(), "verify") },
  {
    code: "PACKAGE_VERIFY_VERIFICATION",
    print: () => recordFailure(new ShowPackageVerificationError("package_clock_rollback", ""), "verify"),
  },
  {
    code: "PACKAGE_LIST_TRANSIENT_HTTP_503_PACKAGE_LIST_TIMEOUT",
    print: () => {
      // All parts are present here. After DODAZEZEV_PACKAGE_LIST follow the kind, the status, the
      // stage and the transport, in this order.
      const failure = { stage: "package_list", httpStatus: 503, transportFailure: "timeout" } as const;
      return recordFailure(new CloudAuthClientError("transient", failure), "list");
    },
  },
  {
    code: "DOZ_LEASE_LEASE_ADMISSION_TRANSIENT_HTTP_503",
    print: () => {
      // For the control channel, the stage selects the beginning of the code and isn't repeated
      // after the status.
      const failure = { stage: "lease_admission", httpStatus: 503 } as const;
      return warnOfFailure(new ConnectedControlClientError("transient", failure));
    },
  },
  {
    code: "DOZ_BACKGROUND_PUBLISH_TRANSIENT_NETWORK",
    print: () => {
      // Without an HTTP status the code has no HTTP part, and the transport follows the kind
      // directly.
      const failure = { stage: "publish", transportFailure: "network" } as const;
      return warnOfFailure(new ConnectedControlClientError("transient", failure));
    },
  },
])("the line of a failure results in $code", ({ code, print }) => {
  try {
    print();
  } catch {
    // The cache's failures are rethrown.
  }
  // Also checks that each failure prints exactly one line.
  expect(warn.mock.calls.map(([line]) => codeOf(line))).toEqual([code && `DODAZEZEV_${code}`]);
});

// The first line fits the patterns, but the code built with "hamlet" isn't a known support code.
// The second has the right parts, but "show" is not an area with codes.
test.each([
  "[dodazezev-package] DODAZEZEV_LIST kind=hamlet status=503",
  "[dodazezev-show] request failed stage=publish kind=transient status=none",
])("%s results in no code", (line) => {
  expect(codeOf(line)).toBeNull();
});
