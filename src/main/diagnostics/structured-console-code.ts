import { cacheCauses, isDodazezevSupportCode } from "@lanternquill/projection-core/support/support-codes";

// Three modules print the parts of a failure instead of a support code, so that people can read the console line.
// Keep these patterns in step with their lines.

const CACHE_LINE =
  /^\[dodazezev-cache\] restore stage=(metadata_read|keychain_decrypt|candidate_verification) code=(\w+)(?: |$)/;
const PACKAGE_LINE =
  /^\[dodazezev-package\] DODAZEZEV_(LIST|DOWNLOAD|OFFLINE_ADMISSION|VERIFY|CACHE|ACTIVATE) kind=/;
const CONTROL_LINE = /^\[dodazezev-control\] request failed stage=([a-z_]+) kind=/;
const FAILURE_PARTS =
  / kind=([a-z_]+) status=(none|[1-5]\d\d)(?: stage=([a-z_]+))?(?: transport=(none|timeout|network|cancelled))?(?: |$)/;

/** Creates the support code from the parts in a console line. Returns null if there are none. */
export function structuredConsoleCode(area: string, text: string): string | null {
  if (area === "cache") return cacheCode(text);
  const [parts, kind, status, stage, transport] = FAILURE_PARTS.exec(text) ?? [];
  if (parts === undefined) return null;
  const subject =
    area === "package" ? packageSubject(text) : area === "control" && !stage && controlSubject(text);
  if (!subject) return null;
  const words = [
    subject,
    kind,
    status !== "none" && `HTTP_${status}`,
    stage,
    transport !== "none" && transport,
  ];
  const code = `DODAZEZEV_${words.filter(Boolean).join("_").toUpperCase()}`;
  return isDodazezevSupportCode(code) ? code : null;
}

function cacheCode(text: string): string | null {
  const [line, stage = "", cause = ""] = CACHE_LINE.exec(text) ?? [];
  if (line === undefined) return null;
  const known = cacheCauses.find((name) => name === cause.toUpperCase()) ?? "FAILED";
  return `DODAZEZEV_CACHE_${stage.toUpperCase()}_${known}`;
}

function packageSubject(text: string): string | null {
  const [, operation] = PACKAGE_LINE.exec(text) ?? [];
  return operation ? `PACKAGE_${operation}` : null;
}

function controlSubject(text: string): string | null {
  const [, stage] = CONTROL_LINE.exec(text) ?? [];
  if (!stage) return null;
  return `DOZ_${stage === "lease_admission" ? "LEASE" : "BACKGROUND"}_${stage}`;
}
