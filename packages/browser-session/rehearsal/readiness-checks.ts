/**
 * Turns the facts that a host reports about its projection window and show data into ten checks,
 * each with a level and a message, and one overall level. The checks are built in a fixed order:
 * plain flags go through a local helper, while the heartbeat and the language have functions of
 * their own because they compare numbers and quote them in their messages. `worstLevel` then
 * reduces the list to one level, and the rehearsal gate uses it for its own longer list. No clock
 * is read here: the age of the heartbeat arrives already computed.
 */
const DEFAULT_HEARTBEAT_FRESH_THRESHOLD_MS = 30_000;

export type ReadinessLevel = "Ready" | "Warning" | "Blocked";

/** What the host reports about its projection window and the show's data. */
export type ProjectionReadinessInput = {
  readonly projectionWindowConnected: boolean;
  /** Null if no heartbeat has arrived. */
  readonly heartbeatAgeMs: number | null;
  /**
   * Null and undefined both select the default of 30,000 ms. A zero is kept as given.
   */
  readonly heartbeatFreshThresholdMs?: number | null | undefined;
  readonly languageMaterialized: boolean;
  /**
   * Must be above zero for the language check to pass, whatever `languageMaterialized` says.
   */
  readonly cueCount: number;
  readonly loadedCueCount: number;
  readonly presetValid: boolean;
  readonly cacheEnvelopeValid: boolean;
  readonly ledgerWritable: boolean;
  readonly testCardPassed: boolean;
  readonly testCuePassed: boolean;
  readonly blackoutPassed: boolean;
  readonly storageAvailable: boolean;
};

/**
 * The gate keys its labels by these ids, so a new id doesn't compile there until it has a label.
 */
export type ProjectionReadinessCheckId =
  | "projection_window_connected"
  | "heartbeat_fresh"
  | "language_materialized"
  | "preset_valid"
  | "cache_envelope_valid"
  | "ledger_writable"
  | "test_card_passed"
  | "test_cue_passed"
  | "blackout_passed"
  | "storage_available";

export type ProjectionReadinessCheck = {
  readonly id: ProjectionReadinessCheckId;
  readonly level: ReadinessLevel;
  readonly message: string;
};

export type ProjectionReadinessReport = {
  readonly overallLevel: ReadinessLevel;
  readonly checks: readonly ProjectionReadinessCheck[];
  /**
   * A single Warning is enough to make this false.
   */
  readonly isReady: boolean;
};

export function evaluateProjectionReadiness(input: ProjectionReadinessInput): ProjectionReadinessReport {
  // A failure blocks unless the caller passes another level, which only the test card does. Level
  // and message are chosen together, so they can't disagree.
  const check = (
    id: ProjectionReadinessCheckId,
    isPassed: boolean,
    passed: string,
    failed: string,
    failureLevel: ReadinessLevel = "Blocked",
  ): ProjectionReadinessCheck =>
    // Older hosts may leave out a field, which counts as not passed.
    isPassed === true
      ? { id, level: "Ready", message: passed }
      : { id, level: failureLevel, message: failed };
  const checks = [
    check(
      "projection_window_connected",
      input.projectionWindowConnected,
      "Projection Window is connected.",
      "Projection Window is not connected.",
    ),
    heartbeatCheck(input),
    languageCheck(input),
    check(
      "preset_valid",
      input.presetValid,
      "Projection preset is valid.",
      "Projection preset is invalid or missing.",
    ),
    check(
      "cache_envelope_valid",
      input.cacheEnvelopeValid,
      "Local projection cache envelope is valid.",
      "Local projection cache envelope is invalid or missing.",
    ),
    check(
      "ledger_writable",
      input.ledgerWritable,
      "Local projection offline ledger is writable.",
      "Local projection offline ledger is not writable.",
    ),
    check(
      "test_card_passed",
      input.testCardPassed,
      "Test card rendered successfully on Projection Window.",
      "Test card has not been confirmed on Projection Window.",
      "Warning",
    ),
    check(
      "test_cue_passed",
      input.testCuePassed,
      "Test cue round-trip succeeded.",
      "Test cue round-trip has not passed.",
    ),
    check(
      "blackout_passed",
      input.blackoutPassed,
      "Blackout command round-trip succeeded.",
      "Blackout command round-trip has not passed.",
    ),
    check(
      "storage_available",
      input.storageAvailable,
      "Browser storage is available.",
      "Browser storage is unavailable or quota exceeded.",
    ),
  ];
  const overallLevel = worstLevel(checks);
  return { overallLevel, checks, isReady: overallLevel === "Ready" };
}

export function worstLevel(checks: readonly { readonly level: ReadinessLevel }[]): ReadinessLevel {
  // The order is the precedence: Blocked is looked for first, so Warning, Ready, Blocked gives
  // Blocked. Ready is the fallback, which an empty list also gets.
  const levels: readonly ReadinessLevel[] = ["Blocked", "Warning"];
  return levels.find((level) => checks.some((check) => check.level === level)) ?? "Ready";
}

function heartbeatCheck({
  heartbeatAgeMs: age,
  heartbeatFreshThresholdMs,
}: ProjectionReadinessInput): ProjectionReadinessCheck {
  const id = "heartbeat_fresh";
  const threshold = heartbeatFreshThresholdMs ?? DEFAULT_HEARTBEAT_FRESH_THRESHOLD_MS;
  // Must come before the comparison, where null would count as 0 and pass as fresh.
  if (age === null) {
    return { id, level: "Blocked", message: "No heartbeat received from Projection Window." };
  }
  // An age equal to the threshold is still fresh: with the default, 30,000 ms passes and 30,001 ms
  // is stale.
  if (age > threshold) {
    const message = `Projection Window heartbeat is stale (${age}ms ago, threshold ${threshold}ms).`;
    return { id, level: "Blocked", message };
  }
  return { id, level: "Ready", message: "Projection Window heartbeat is fresh." };
}

function languageCheck({
  languageMaterialized,
  cueCount,
  loadedCueCount,
}: ProjectionReadinessInput): ProjectionReadinessCheck {
  const id = "language_materialized";
  const counts = `${loadedCueCount}/${cueCount} cues`;
  // The flag and the counts must agree. With 2 of 3 cues loaded this blocks even if the flag is
  // true, while a loaded count above the cue count passes.
  if (cueCount > 0 && languageMaterialized && loadedCueCount >= cueCount) {
    return { id, level: "Ready", message: `Selected language is fully materialized (${counts}).` };
  }
  // With no cues the counts are left out, so the message doesn't end in "0/0 cues loaded".
  const detail = cueCount > 0 ? ` (${counts} loaded)` : "";
  return { id, level: "Blocked", message: `Selected language is not fully materialized${detail}.` };
}
