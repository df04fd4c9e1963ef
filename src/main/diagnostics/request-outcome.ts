import { isDodazezevSupportCode } from "@lanternquill/projection-core/support/support-codes";
import { RESULTS } from "./recordable-words";

export type RequestOutcome =
  | { readonly kind: "cancelled" }
  | { readonly kind: "succeeded" }
  | { readonly kind: "failed"; readonly result: string; readonly supportCode: string };

const FAILED_STATUSES: readonly unknown[] = [
  "failed",
  "unavailable",
  "unverified",
  "blocked",
  "partial",
  "automation_denied",
  "qlab_not_running",
];
const SUCCEEDED_STATUSES: readonly unknown[] = ["available", "ready", "confirmed", "ok"];

/** Reads the result of a window request from its reply. Returns null if the reply doesn't contain one. */
export function requestOutcome(reply: unknown): RequestOutcome | null {
  if (reply === true) return { kind: "succeeded" };
  if (reply === false) return failure("failed");
  if (typeof reply !== "object" || reply === null) return null;
  const { ok, code, status, diagnosticCode } = reply as Readonly<Record<string, unknown>>;
  if (code === "cancelled" || status === "cancelled") return { kind: "cancelled" };
  if (ok === false) return failure(code, diagnosticCode);
  if (FAILED_STATUSES.includes(status)) return failure(status, diagnosticCode);
  return ok === true || SUCCEEDED_STATUSES.includes(status) ? { kind: "succeeded" } : null;
}

function failure(word: unknown, diagnosticCode?: unknown): RequestOutcome {
  const result = typeof word === "string" && RESULTS.has(word) ? word : "failed";
  return { kind: "failed", result, supportCode: supportCodeOr(diagnosticCode, result) };
}

/** Returns the support code, or one made from the result if it is missing or unknown. */
export function supportCodeOr(code: unknown, result: string): string {
  return isDodazezevSupportCode(code) ? code : `DODAZEZEV_${result.toUpperCase()}`;
}
