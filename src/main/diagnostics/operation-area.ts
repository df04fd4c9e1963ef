import type { DodazezevDiagnosticReport } from "@lanternquill/projection-core/support/diagnostics-report";

type Area = DodazezevDiagnosticReport["area"];

// In this order: the first word found decides.
const AREAS_BY_WORD: readonly (readonly [area: Area, words: RegExp])[] = [
  ["qlab", /qlab/],
  ["login", /sign-in|sign-out|cloud-auth/],
  ["settings", /settings|preset/],
  ["projection", /projection/],
  ["renderer", /renderer|window_|child_gone|uncaught|unhandled/],
  ["doz", /unlock|operator|phone|control/],
  ["cache", /cache/],
  ["sync", /package|download/],
  ["cloud", /cloud/],
  ["startup", /^startup$/],
  ["shutdown", /quit/],
];

/** The area of the application in which an operation of the diagnostics log failed. */
export function diagnosticArea(operation: string): Area {
  return AREAS_BY_WORD.find(([, words]) => words.test(operation))?.[0] ?? "other";
}
