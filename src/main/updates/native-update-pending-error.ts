/** The system's updater has the update, or may still have it, and the program did not end for it. */
export class NativeUpdatePendingError extends Error {
  override readonly name = "NativeUpdatePendingError";
  constructor() {
    super("native_update_restart_required");
  }
}
