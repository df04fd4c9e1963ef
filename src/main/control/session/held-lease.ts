import type { ControlledShow } from "../../show/services/control-session";
import type { ConnectedControlLease } from "../protocol/lease-records";

export interface TimedLease extends ConnectedControlLease {
  /** By the clock `uptime`, because this computer's date may be wrong, and may be corrected while the lease is held. */
  readonly endsAt: number;
}

/** Lease on the phones of one show. Replaced whole, never edited. */
export interface HeldLease {
  readonly show: ControlledShow;
  readonly lease: TimedLease;
  /** The one target that gets all commands and sends the events. */
  readonly targetIndex: number;
}
