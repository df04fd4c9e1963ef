/*
 * Merges the checks of the gate, the cache diagnostics and the session controller results into one
 * checklist with one overall status. Each source has a function that converts its results to the
 * same shape: a checklist item plus the warnings and errors that it contributes. The findings are
 * joined in a fixed order, then the status is derived from the items and the message lists from
 * the contributions. The gate's capitalized levels are mapped to the lowercase statuses used here
 * and in the exit evidence.
 */
import {
  evaluateProjectionCacheReadinessSignals,
  type ProjectionCacheReadinessInput,
  type ProjectionCacheReadinessSignals,
} from "../cache-record/readiness-signals";
import type { ProjectionSessionControllerResult } from "../continuity/session-controller";
import type { ReadinessLevel } from "./readiness-checks";
import {
  evaluateProjectionRehearsalGate,
  type ProjectionRehearsalGateCheck,
  type ProjectionRehearsalGateInput,
} from "./rehearsal-gate";

export type RehearsalStatus = "ready" | "warning" | "blocked";

/**
 * Only the two message lists are read, so a caller can pass a full controller result or just these
 * lists.
 */
type ControllerMessages = Pick<ProjectionSessionControllerResult, "warnings" | "errors">;

export type ProjectionRehearsalSessionInput = {
  readonly rehearsalGate: ProjectionRehearsalGateInput;
  /**
   * Leaving this out adds a warning, so a session can't become ready without it.
   */
  readonly cacheReadiness?: ProjectionCacheReadinessInput | undefined;
  /**
   * Each entry becomes one checklist item, numbered by its position. Leaving the list out adds no
   * items and no warning.
   */
  readonly sessionControllerSnapshots?: readonly ControllerMessages[] | undefined;
};

export type ProjectionRehearsalChecklistItem = {
  /**
   * A plain string and not a union of ids, since the ids of snapshots contain a number.
   */
  readonly id: string;
  readonly label: string;
  readonly status: RehearsalStatus;
  readonly category: "required" | "advisory" | "diagnostic";
  readonly source: "rehearsal_gate" | "cache_readiness" | "session_controller";
  readonly message: string;
  /**
   * True exactly when `status` is blocked. The overall status is computed from `status`, not from
   * this field.
   */
  readonly blocking: boolean;
};

type CacheSummary = Pick<
  ProjectionCacheReadinessSignals,
  | "cacheRecordValid"
  | "cacheEnvelopeValid"
  | "languageMaterialized"
  | "cueCount"
  | "loadedCueCount"
  | "fallbackLineCount"
  | "missingLineCount"
  | "blockingReasons"
>;

export type ProjectionRehearsalSessionReport = {
  readonly overallStatus: RehearsalStatus;
  readonly localContinuityClaim: string;
  readonly checklist: readonly ProjectionRehearsalChecklistItem[];
  readonly warnings: readonly string[];
  readonly errors: readonly string[];
  /**
   * Null if no cache input was given.
   */
  readonly cacheSummary: CacheSummary | null;
  readonly provesOfflineReload: false;
  readonly provesCloudDelivery: false;
};

/** An item of the checklist, and the messages that it adds to the report. */
type Finding = ControllerMessages & { readonly item: ProjectionRehearsalChecklistItem };

const STATUS_BY_LEVEL: Readonly<Record<ReadinessLevel, RehearsalStatus>> = {
  Ready: "ready",
  Warning: "warning",
  Blocked: "blocked",
};

const CLAIMS: Readonly<Record<RehearsalStatus, string>> = {
  ready:
    "Local projection continuity is rehearsal-ready for this already-open DOZ and Projection Window session.",
  warning: "Local projection continuity is partially validated; resolve warnings before show start.",
  blocked:
    "Local projection continuity is not validated for rehearsal; blocking issues must be resolved before show start.",
};

/** Combines the results of the gate, the cache and the operator's actions into one checklist. */
export function evaluateProjectionRehearsalSession({
  rehearsalGate,
  cacheReadiness,
  sessionControllerSnapshots = [],
}: ProjectionRehearsalSessionInput): ProjectionRehearsalSessionReport {
  const signals = cacheReadiness ? evaluateProjectionCacheReadinessSignals(cacheReadiness) : null;
  // This order sets the order of both the checklist and the messages. The cache adds exactly one
  // item, with or without input, so the snapshots start right after it.
  const findings = [
    ...evaluateProjectionRehearsalGate(rehearsalGate).checks.map(gateFinding),
    cacheFinding(signals),
    ...sessionControllerSnapshots.map(controllerFinding),
  ];
  const checklist = findings.map(({ item }) => item);
  // Ten Ready gate checks without cache input or snapshots give "warning", from the cache item
  // alone.
  const overallStatus = worstStatus(checklist);
  return {
    overallStatus,
    localContinuityClaim: CLAIMS[overallStatus],
    checklist,
    warnings: unique(findings.flatMap(({ warnings }) => warnings)),
    errors: unique(findings.flatMap(({ errors }) => errors)),
    cacheSummary: signals && cacheSummary(signals),
    provesOfflineReload: false,
    provesCloudDelivery: false,
  };
}

/**
 * The message of a check goes into at most one list: `errors` if blocked, `warnings` if a warning,
 * and neither if ready, so passed checks show up only in the checklist.
 */
function gateFinding(check: ProjectionRehearsalGateCheck): Finding {
  const { id, label, message, blocking } = check;
  const status = STATUS_BY_LEVEL[check.level];
  const category = check.category === "Required" ? "required" : "advisory";
  return {
    item: { id, label, status, category, source: "rehearsal_gate", message, blocking },
    warnings: status === "warning" ? [message] : [],
    errors: status === "blocked" ? [message] : [],
  };
}

function cacheFinding(signals: ProjectionCacheReadinessSignals | null): Finding {
  const common = {
    label: "Cache Readiness Diagnostics",
    category: "diagnostic",
    source: "cache_readiness",
  } as const;
  // Absent diagnostics only warn, so the result of the gate still decides whether the session is
  // blocked.
  if (signals === null) {
    const message =
      "Cache readiness diagnostics were not supplied; rehearsal output only reflects readiness booleans.";
    const id = "cache_readiness_not_supplied";
    return {
      item: { id, ...common, status: "warning", message, blocking: false },
      warnings: [message],
      errors: [],
    };
  }
  const id = "cache_readiness_summary";
  const { blockingMessages } = signals;
  // All three signals must be true, and one false signal blocks. The line counts play no part in
  // this decision and only reach the summary.
  if (signals.cacheRecordValid && signals.cacheEnvelopeValid && signals.languageMaterialized) {
    const message = "Selected language cache diagnostics are valid for this rehearsal scope.";
    return { item: { id, ...common, status: "ready", message, blocking: false }, warnings: [], errors: [] };
  }
  // The item needs one text, so the messages are joined for it. `errors` keeps them separate,
  // which lets `unique` drop a message that another source also reported.
  const message = blockingMessages.join(" ");
  return {
    item: { id, ...common, status: "blocked", message, blocking: true },
    warnings: [],
    errors: blockingMessages,
  };
}

function controllerFinding({ warnings, errors }: ControllerMessages, index: number): Finding {
  // Errors outrank warnings. The item then shows only the errors, but both lists are returned, so
  // the warnings still reach the report.
  const status = errors.length > 0 ? "blocked" : warnings.length > 0 ? "warning" : "ready";
  const messages = {
    blocked: errors.join(" "),
    warning: warnings.join(" "),
    ready: "Session controller result has no warnings or errors.",
  };
  // `index` comes from `map` and starts at 0, so the first snapshot is number 1. The number is
  // only a position: putting a snapshot in front renumbers the others.
  return {
    item: {
      id: `session_controller_snapshot_${index + 1}`,
      label: `Session Controller Snapshot #${index + 1}`,
      status,
      category: "diagnostic",
      source: "session_controller",
      message: messages[status],
      blocking: status === "blocked",
    },
    warnings,
    errors,
  };
}

/**
 * Picks the fields by name, so that other signals such as `blockingMessages` stay out of the
 * report. Spreading `signals` would carry them along.
 */
function cacheSummary(signals: ProjectionCacheReadinessSignals): CacheSummary {
  return {
    cacheRecordValid: signals.cacheRecordValid,
    cacheEnvelopeValid: signals.cacheEnvelopeValid,
    languageMaterialized: signals.languageMaterialized,
    cueCount: signals.cueCount,
    loadedCueCount: signals.loadedCueCount,
    fallbackLineCount: signals.fallbackLineCount,
    missingLineCount: signals.missingLineCount,
    blockingReasons: signals.blockingReasons,
  };
}

function worstStatus(items: readonly { readonly status: RehearsalStatus }[]): RehearsalStatus {
  // Blocked must stay first, or a warning would hide a block. If neither occurs, the result is
  // "ready".
  const statuses: readonly RehearsalStatus[] = ["blocked", "warning"];
  return statuses.find((status) => items.some((item) => item.status === status)) ?? "ready";
}

function unique(texts: readonly string[]): readonly string[] {
  // A `Set` keeps the first occurrence and the order, so "late", "lost", "late" becomes "late",
  // "lost". Only identical texts count as repeats.
  return [...new Set(texts)];
}
