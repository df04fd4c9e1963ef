/** The operator's settings couldn't be saved, so their show must not be replaced. The new show isn't to blame. */
export class SettingsNotSavedError extends Error {
  override readonly name = "SettingsNotSavedError";
}
