/** The show or its corrections have changed since this correction was downloaded. It is kept for another attempt. */
export class ContentUpdateGuardError extends Error {
  override readonly name = "ContentUpdateGuardError";

  constructor(readonly code: "cloud_package_changed" | "not_ready") {
    super("The verified content update can no longer be applied safely.");
  }
}
