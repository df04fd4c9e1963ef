import { cacheCauses, isDodazezevSupportCode } from "@lanternquill/projection-core/support/support-codes";

// Three modules print the parts of a failure instead of a support code, so that people can read the console line.
// Keep these patterns in step with their lines. The reason follows the code: _TRANSIENT_NETWORK.

/** Codes by the failed request to the control channel. */
const CONTROL_CODES: Readonly<Record<string, string>> = {
  lease_admission: "DODAZEZEV_DOZ_LEASE_LEASE_ADMISSION",
  lease_renewal: "DODAZEZEV_DOZ_BACKGROUND_LEASE_RENEWAL",
  target_activate: "DODAZEZEV_DOZ_BACKGROUND_TARGET_ACTIVATE",
  target_release: "DODAZEZEV_DOZ_BACKGROUND_TARGET_RELEASE",
  publish: "DODAZEZEV_DOZ_BACKGROUND_PUBLISH",
  subscribe: "DODAZEZEV_DOZ_BACKGROUND_SUBSCRIBE",
  unknown: "DODAZEZEV_DOZ_BACKGROUND_UNKNOWN",
};

/** Codes by the failed step of a download. */
const PACKAGE_CODES: Readonly<Record<string, string>> = {
  LIST: "DODAZEZEV_PACKAGE_LIST",
  DOWNLOAD: "DODAZEZEV_PACKAGE_DOWNLOAD",
  OFFLINE_ADMISSION: "DODAZEZEV_PACKAGE_OFFLINE_ADMISSION",
  VERIFY: "DODAZEZEV_PACKAGE_VERIFY",
  CACHE: "DODAZEZEV_PACKAGE_CACHE",
  ACTIVATE: "DODAZEZEV_PACKAGE_ACTIVATE",
};

/** Codes by the failed step of opening a cached show. */
const CACHE_CODES: Readonly<Record<string, string>> = {
  metadata_read: "DODAZEZEV_CACHE_METADATA_READ",
  keychain_decrypt: "DODAZEZEV_CACHE_KEYCHAIN_DECRYPT",
  candidate_verification: "DODAZEZEV_CACHE_CANDIDATE_VERIFICATION",
};

const CACHE_LINE = /^\[dodazezev-cache\] restore stage=([a-z_]+) code=(\w+)(?: |$)/;
const PACKAGE_LINE = /^\[dodazezev-package\] DODAZEZEV_([A-Z_]+) kind=/;
const CONTROL_LINE = /^\[dodazezev-control\] request failed stage=([a-z_]+) kind=/;
const FAILURE_PARTS =
  / kind=([a-z_]+) status=(none|[1-5]\d\d)(?: stage=([a-z_]+))?(?: transport=(none|timeout|network|cancelled))?(?: |$)/;

/** Creates the support code from the parts in a console line. Returns null if there are none. */
export function structuredConsoleCode(area: string, text: string): string | null {
  if (area === "cache") return cacheCode(text);
  const [parts, kind, status, stage, transport] = FAILURE_PARTS.exec(text) ?? [];
  if (parts === undefined) return null;
  const failed =
    area === "package"
      ? codeFor(PACKAGE_CODES, PACKAGE_LINE.exec(text))
      : area === "control" && !stage && codeFor(CONTROL_CODES, CONTROL_LINE.exec(text));
  if (!failed) return null;
  const reason = [kind, status !== "none" && `HTTP_${status}`, stage, transport !== "none" && transport];
  const code = [failed, ...reason].filter(Boolean).join("_").toUpperCase();
  return isDodazezevSupportCode(code) ? code : null;
}

function cacheCode(text: string): string | null {
  const line = CACHE_LINE.exec(text);
  const failed = codeFor(CACHE_CODES, line);
  if (!failed) return null;
  const cause = line?.[2]?.toUpperCase();
  return `${failed}_${cacheCauses.find((name) => name === cause) ?? "FAILED"}`;
}

function codeFor(codes: Readonly<Record<string, string>>, line: RegExpExecArray | null): string | null {
  const step = line?.[1] ?? "";
  return Object.hasOwn(codes, step) ? (codes[step] ?? null) : null;
}
