import type { ControlledShow } from "../../show/services/control-session";
import type { ConnectedControlLease } from "../protocol/lease-records";

/**
 * Sets the expiry of a new lease by this computer's clock. If that clock is ahead of the service's, the lease would
 * otherwise have expired on arrival. If it is behind, the service's time is kept: somebody may correct the clock while
 * the lease is held.
 */
export function inOwnTime(answer: ConnectedControlLease, askedAt: number): ConnectedControlLease {
  const { lease, issuedAt } = answer;
  if (!issuedAt) return answer;
  const expiresAt = Date.parse(lease.expiresAt);
  const endMs = Math.max(expiresAt, askedAt + expiresAt - issuedAt);
  return { ...answer, lease: { ...lease, expiresAt: new Date(endMs).toISOString() } };
}

/** Lease on the phones of one show. Replaced whole, never edited. */
export interface HeldLease {
  readonly show: ControlledShow;
  readonly lease: ConnectedControlLease;
  /** The one target that gets all commands and sends the events. */
  readonly targetIndex: number;
}
