import type { ControlledShow } from "../../show/services/control-session";
import type { ConnectedControlLease } from "../protocol/lease-records";

/** Sets the expiry of a new lease by this computer's clock, which may differ from the service's. */
export function inOwnTime(answer: ConnectedControlLease, askedAt: number): ConnectedControlLease {
  const { issuedAt } = answer;
  if (!issuedAt) return answer;
  return withExpiryMoved(answer, askedAt - issuedAt);
}

export function withExpiryMoved(held: ConnectedControlLease, shiftMs: number): ConnectedControlLease {
  const expiresAt = new Date(Date.parse(held.lease.expiresAt) + shiftMs).toISOString();
  return { ...held, lease: { ...held.lease, expiresAt } };
}

/** Lease on the phones of one show. Replaced whole, never edited. */
export interface HeldLease {
  readonly show: ControlledShow;
  readonly lease: ConnectedControlLease;
  /** The one target that gets all commands and sends the events. */
  readonly targetIndex: number;
}
