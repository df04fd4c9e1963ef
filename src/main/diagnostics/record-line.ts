import {
  DODAZEZEV_DIAGNOSTIC_REASONS,
  DODAZEZEV_DIAGNOSTIC_SOURCES,
} from "@lanternquill/projection-core/support/diagnostics-report";
import { STATE_LANES } from "./recordable-words";

/** Further details of a record: numbers, and values from fixed lists. */
export interface DiagnosticContext {
  /** Number of the window request, in the order in which they started. */
  readonly attempt?: number;
  readonly elapsedMs?: number;
  readonly exitCode?: number;
  readonly line?: number;
  readonly column?: number;
  readonly source?: string;
  readonly reason?: string;
  readonly state?: string;
}

export interface DiagnosticRecord {
  readonly operation: string;
  readonly result: string;
  readonly supportCode: string;
  readonly context: DiagnosticContext;
}

/** Identifies the build and the run of the program that wrote a record. */
export interface DiagnosticRun {
  readonly build: string;
  readonly runId: string;
}

const INT32_MAX = 2 ** 31 - 1;
const integerFrom = (lowest: number) => (value: unknown) =>
  Number.isInteger(value) && Number(value) >= lowest && Number(value) <= INT32_MAX;
const oneOf = (values: readonly string[]) => (value: unknown) => values.includes(value as string);

/** In the order in which they appear in a record. */
const CONTEXT_RULES: Readonly<Record<keyof DiagnosticContext, (value: unknown) => boolean>> = {
  attempt: integerFrom(0),
  elapsedMs: integerFrom(0),
  exitCode: integerFrom(-INT32_MAX - 1),
  line: integerFrom(0),
  column: integerFrom(0),
  source: oneOf(DODAZEZEV_DIAGNOSTIC_SOURCES),
  reason: oneOf(DODAZEZEV_DIAGNOSTIC_REASONS),
  state: oneOf(Object.values(STATE_LANES).flat()),
};

const BUILD_LABEL =
  /^(?:development|staging|production|production-canary) · (?:—|[1-9][0-9]{0,15} · [0-9a-f]{12})$/;

export function acceptedBuildLabel(label: string): string {
  return BUILD_LABEL.test(label) ? label : "unavailable";
}

export function recordLine(
  run: DiagnosticRun,
  { operation, result, supportCode, context }: DiagnosticRecord,
): string {
  const timestamp = new Date().toISOString();
  return `${JSON.stringify({ timestamp, ...run, operation, result, supportCode, ...safeContext(context) })}\n`;
}

function safeContext(context: DiagnosticContext): DiagnosticContext {
  const names = Object.keys(CONTEXT_RULES) as (keyof DiagnosticContext)[];
  return Object.fromEntries(
    names.filter((name) => CONTEXT_RULES[name](context[name])).map((name) => [name, context[name]]),
  );
}
