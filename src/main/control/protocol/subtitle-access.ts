import type { ConnectedControlLease } from "./lease-records";

/** The right to correct the script on the phones of a show. */
export interface SubtitleAccess {
  readonly lease: ConnectedControlLease;
  readonly jobId: string;
  /** Revision of the script on the stage. Undefined if the lease names none. */
  readonly contentRevision: number | undefined;
  /** They show no line, because of a blackout or because they wait for the show. */
  readonly arePhonesDark: boolean;
}
