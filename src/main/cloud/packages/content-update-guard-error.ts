/** Something has changed since corrected texts were fetched. They stay where they are, for another try. */
export class ContentUpdateGuardError extends Error {
  override readonly name = "ContentUpdateGuardError";

  constructor(readonly code: "cloud_package_changed" | "not_ready") {
    super("The verified content update can no longer be applied safely.");
  }
}
