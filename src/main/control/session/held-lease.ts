import type { ControlledShow } from "../../show/services/control-session";
import type { ConnectedControlLease } from "../client/lease-records";

/** The right to move the phones of one show. Replaced whole. */
export interface HeldLease {
  readonly show: ControlledShow;
  readonly lease: ConnectedControlLease;
  /** Commands go to this one target alone, and events come from it. */
  readonly targetIndex: number;
}
