/*
 * Compares what a newly opened stream reports with the session's own record, and passes only while
 * that record is settled: a required unlock or resync, a queued command or a differing sequence
 * number makes it false.
 */
import type { StreamProof } from "../events/stream-proof";
import type { CommandPublisher } from "./command-publisher";
import type { SessionCore } from "./session-core";

/** Whether a new stream reports the same as the session's state, so that it may replace the old one. */
export function isSameAsState(
  proof: StreamProof,
  core: SessionCore,
  { sequence }: Pick<CommandPublisher, "sequence">,
): boolean {
  const { state, queue, qlabPermission } = core;
  const { targetSnapshotKnown, targetResyncRequired } = core.flags.current;
  // An end that isn't later than now counts as null: at 1000, an end of 900 equals null, but 2000
  // and 3000 differ.
  const runningUntil = (until: number | null) =>
    Number.isSafeInteger(until) && Number(until) > core.options.now() ? until : null;
  return (
    !core.requiresUnlock() &&
    state.status === "connected" &&
    state.resyncStatus === "none" &&
    targetSnapshotKnown &&
    !targetResyncRequired &&
    queue.isEmpty &&
    proof.sequence === sequence &&
    proof.index === state.cloudAckIndex &&
    proof.live === state.cloudLive &&
    proof.blackout === state.cloudBlackout &&
    runningUntil(proof.intermissionUntil) === runningUntil(state.intermissionUntil) &&
    qlabPermission === (proof.qlabControlEnabled ? "allowed" : "refused")
  );
}
