import type { ControlledShow } from "../../show/services/control-session";
import type { ConnectedControlLease } from "../client/lease-records";

/**
 * A lease that was just given, with its end by this computer's clock. That may be minutes ahead of the service's, and
 * the lease would be over before it began.
 */
export function inOwnTime(lease: ConnectedControlLease, askedAt: number): ConnectedControlLease {
  const expiresAt = new Date(askedAt + lease.lease.ttlSeconds * 1000).toISOString();
  return { ...lease, lease: { ...lease.lease, expiresAt } };
}

/** The right to move the phones of one show. Replaced whole. */
export interface HeldLease {
  readonly show: ControlledShow;
  readonly lease: ConnectedControlLease;
  /** Commands go to this one target alone, and events come from it. */
  readonly targetIndex: number;
}
