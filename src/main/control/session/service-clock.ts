import type { ConnectedControlLease } from "../protocol/lease-records";

/** The reply to a lease request takes some time, so smaller differences between the clocks can't be recognised. */
const TOLERANCE_MS = 15_000;

/**
 * How many ms the service's clock is ahead of this computer's, which may be set wrong. `ownTime` is this computer's time
 * when the service gave the lease.
 */
export function serviceClockLead(
  { issuedAt }: ConnectedControlLease,
  ownTime: number,
  knownLeadMs: number,
): number {
  if (!issuedAt) return knownLeadMs;
  const leadMs = Math.round(issuedAt - ownTime);
  return Math.abs(leadMs - knownLeadMs) < TOLERANCE_MS ? knownLeadMs : leadMs;
}

interface Message {
  readonly payload?: Readonly<Record<string, unknown>> | undefined;
}

/** Converts the end of an intermission in a command or an event to a clock that is ahead by `leadMs`. */
export function convertIntermission<Converted extends Message>(
  message: Converted,
  leadMs: number,
): Converted {
  const { payload } = message;
  if (!payload || leadMs === 0) return message;
  const ends = ["until", "intermissionUntil"].filter((key) => typeof payload[key] === "number");
  const converted = ends.map((key) => [key, Number(payload[key]) + leadMs]);
  return { ...message, payload: { ...payload, ...Object.fromEntries(converted) } };
}
