/*
 * Turns a GO event of unknown shape into a bounded record: text fields that aren't strings become
 * null, and longer strings are cut.
 */
import type { QlabInputLastEvent } from "../../../common/qlab/window-contract";

/** Describes the last GO for the operator. The event comes from outside and may contain anything. */
export function describeLastInput(
  event: Readonly<Record<string, unknown>>,
  { result, reason }: Pick<QlabInputLastEvent, "result" | "reason">,
): QlabInputLastEvent {
  // Counts from zero, so without a cue number index 4 gives the label "Cue 5".
  const targetIndex = isCueIndex(event.targetIndex) ? event.targetIndex : null;
  const cueNumber = cutText(event.cueNumber, 64);
  return {
    eventId: cutText(event.eventId, 128),
    targetIndex,
    lineId: cutText(event.lineId, 512),
    cueNumber,
    label: `Cue ${cueNumber ?? (targetIndex === null ? "" : targetIndex + 1)}`,
    result,
    reason: cutText(reason, 128),
    receivedAt: new Date().toISOString(),
  };
}

function isCueIndex(value: unknown): value is number {
  // Nothing is converted: "3", 1.5 and NaN are rejected.
  return Number.isSafeInteger(value) && Number(value) >= 0;
}

function cutText(value: unknown, length: number): string | null {
  return typeof value === "string" ? value.slice(0, length) : null;
}
