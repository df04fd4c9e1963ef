/*
 * Builds one list of checks for a rehearsal from the readiness results and the operator's
 * confirmations, and summarizes it as a level, flags and counts. Readiness results become required
 * checks and confirmations become advisory ones, both in the same shape, with the required ones
 * first. The overall level is the worst in the joined list. Since a confirmation never gets beyond
 * Warning, only a readiness check can block.
 */
import {
  evaluateProjectionReadiness,
  type ProjectionReadinessCheckId,
  type ProjectionReadinessInput,
  type ReadinessLevel,
  worstLevel,
} from "./readiness-checks";

/** Confirmations by the operator. The host leaves out those that it doesn't ask for. */
type Confirmations = {
  readonly projectionFullscreenConfirmed?: boolean | undefined;
  readonly operatorWindowFocused?: boolean | undefined;
  readonly projectionViewportConfirmed?: boolean | undefined;
};

export type ProjectionRehearsalGateInput = Confirmations & { readonly readiness: ProjectionReadinessInput };

type ConfirmationId =
  "projection_fullscreen_confirmed" | "operator_window_focused" | "projection_viewport_confirmed";

export type ProjectionRehearsalGateCheck = {
  readonly id: ProjectionReadinessCheckId | ConfirmationId;
  readonly label: string;
  readonly level: ReadinessLevel;
  readonly category: "Required" | "Advisory";
  /**
   * True only for a required check at level Blocked. Required alone doesn't mean blocking: a test
   * card that hasn't passed is a required check with a mere Warning.
   */
  readonly blocking: boolean;
  readonly message: string;
};

export type ProjectionRehearsalGateReport = {
  readonly overallLevel: ReadinessLevel;
  readonly checks: readonly ProjectionRehearsalGateCheck[];
  readonly isReady: boolean;
  readonly hasBlockingIssues: boolean;
  /**
   * Also true if everything is Ready, as it is the exact opposite of `hasBlockingIssues`.
   */
  readonly canProceedWithWarnings: boolean;
  /**
   * Confirmations count neither here nor in `requiredTotalCount`, so the pair reads as progress,
   * such as 9 of 10.
   */
  readonly requiredReadyCount: number;
  readonly requiredTotalCount: number;
  /** Counts all checks, not only the required ones. So does `blockedCount`. */
  readonly warningCount: number;
  readonly blockedCount: number;
};

/**
 * The `Record` over both kinds of id makes the compiler demand a label for each of them, so the
 * lookups below always find one.
 */
const CHECK_LABELS: Readonly<Record<ProjectionRehearsalGateCheck["id"], string>> = {
  projection_window_connected: "Projection Window Connection",
  heartbeat_fresh: "Projection Window Heartbeat",
  language_materialized: "Selected Language Materialization",
  preset_valid: "Projection Preset Validation",
  cache_envelope_valid: "Projection Cache Envelope Validation",
  ledger_writable: "Offline Ledger Write Access",
  test_card_passed: "Projection Test Card Confirmation",
  test_cue_passed: "Projection Test Cue Round-Trip",
  blackout_passed: "Projection Blackout Round-Trip",
  storage_available: "Browser Storage Availability",
  projection_fullscreen_confirmed: "Projection Fullscreen Confirmation",
  operator_window_focused: "Operator Window Focus Confirmation",
  projection_viewport_confirmed: "Projection Viewport Confirmation",
};

/**
 * The order here is the order of the advisory checks in the report. The compiler doesn't demand an
 * entry for each confirmation: a field added to `Confirmations` but not here would be accepted as
 * input and have no effect.
 */
const CONFIRMATIONS: readonly {
  readonly id: ConfirmationId;
  readonly field: keyof Confirmations;
  readonly given: string;
  readonly missing: string;
}[] = [
  {
    id: "projection_fullscreen_confirmed",
    field: "projectionFullscreenConfirmed",
    given: "Projection fullscreen confirmation is complete.",
    missing: "Projection fullscreen has not been confirmed.",
  },
  {
    id: "operator_window_focused",
    field: "operatorWindowFocused",
    given: "Operator window focus is confirmed.",
    missing: "Operator window focus has not been confirmed.",
  },
  {
    id: "projection_viewport_confirmed",
    field: "projectionViewportConfirmed",
    given: "Projection viewport confirmation is complete.",
    missing: "Projection viewport has not been confirmed.",
  },
];

/** Combines the readiness checks, which a rehearsal must pass, with the confirmations, which only cause warnings. */
export function evaluateProjectionRehearsalGate(
  input: ProjectionRehearsalGateInput,
): ProjectionRehearsalGateReport {
  const required = evaluateProjectionReadiness(input.readiness).checks.map(
    ({ id, level, message }): ProjectionRehearsalGateCheck => ({
      id,
      label: CHECK_LABELS[id],
      level,
      category: "Required",
      blocking: level === "Blocked",
      message,
    }),
  );
  // `flatMap` lets a confirmation yield no check at all, by returning an empty list.
  const advisory = CONFIRMATIONS.flatMap(
    ({ id, field, given, missing }): readonly ProjectionRehearsalGateCheck[] => {
      const isConfirmed = input[field];
      // Undefined means that the host didn't ask, while false means that it asked and has no
      // confirmation. A test for a falsy value would merge the two and warn about things never
      // asked for.
      if (typeof isConfirmed !== "boolean") return [];
      // `as const` makes each pair a tuple with a literal level; without it `level` would be a
      // plain string and not fit `ReadinessLevel`.
      const [level, message] = isConfirmed ? (["Ready", given] as const) : (["Warning", missing] as const);
      return [{ id, label: CHECK_LABELS[id], level, category: "Advisory", blocking: false, message }];
    },
  );
  const checks = [...required, ...advisory];
  // With ten Ready required checks and `operatorWindowFocused` false this is Warning: `isReady` is
  // false, `canProceedWithWarnings` is true, and the counts are 10 of 10 ready with one warning.
  const overallLevel = worstLevel(checks);
  return {
    overallLevel,
    checks,
    isReady: overallLevel === "Ready",
    hasBlockingIssues: overallLevel === "Blocked",
    canProceedWithWarnings: overallLevel !== "Blocked",
    requiredReadyCount: countAt("Ready", required),
    requiredTotalCount: required.length,
    warningCount: countAt("Warning", checks),
    blockedCount: countAt("Blocked", checks),
  };
}

function countAt(level: ReadinessLevel, checks: readonly ProjectionRehearsalGateCheck[]): number {
  return checks.filter((check) => check.level === level).length;
}
