/** An error as raised by AppleScript or an application. */
export class ScriptError extends Error {
  override readonly name = "ScriptError";
  constructor(
    message: string,
    readonly number = -2700,
  ) {
    super(message);
  }
}

export function noSuchObject(what: string): ScriptError {
  return new ScriptError(`Can’t get ${what}.`, -1728);
}
