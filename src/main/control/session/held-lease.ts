import type { ControlledShow } from "../../show/services/control-session";
import type { ConnectedControlLease } from "../client/lease-records";

/**
 * A lease that was just given, with its end by this computer's clock. Where that is minutes ahead of the service's,
 * the lease would be over before it began. Where it is behind, the service's time stays: the clock may be set right
 * while the lease is held.
 */
export function inOwnTime({ lease, ...rest }: ConnectedControlLease, askedAt: number): ConnectedControlLease {
  const endMs = Math.max(Date.parse(lease.expiresAt), askedAt + lease.ttlSeconds * 1000);
  return { ...rest, lease: { ...lease, expiresAt: new Date(endMs).toISOString() } };
}

/** The right to move the phones of one show. Replaced whole. */
export interface HeldLease {
  readonly show: ControlledShow;
  readonly lease: ConnectedControlLease;
  /** Commands go to this one target alone, and events come from it. */
  readonly targetIndex: number;
}
