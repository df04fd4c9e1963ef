/** The system's updater has or may have the update, but the program did not quit for it. */
export class NativeUpdatePendingError extends Error {
  override readonly name = "NativeUpdatePendingError";
  constructor() {
    super("native_update_restart_required");
  }
}
