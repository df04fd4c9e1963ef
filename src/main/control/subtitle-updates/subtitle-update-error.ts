export type SubtitleUpdateFailure =
  /** The phones are disconnected, or the lease is for another show. */
  | "access_lost"
  /** The show was deployed again. */
  | "deployment_changed"
  /** Another lease has taken the place of the one with which the operator approved the correction. */
  | "owner_changed"
  /** The correction was cancelled, or the audience would notice it now. */
  | "approval_outdated"
  | "not_staged"
  | "not_downloaded"
  | "not_activated"
  | "other_show_open"
  | "not_installed"
  | "phones_not_in_step";

/** An attempt to apply a correction can't go on now. It is tried again later, or cancelled. */
export class SubtitleUpdateError extends Error {
  override readonly name = "SubtitleUpdateError";

  constructor(readonly code: SubtitleUpdateFailure) {
    super(`The subtitle update can't go on: ${code}`);
  }
}
