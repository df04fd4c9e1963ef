/** False in the packaged program, and in tests. */
const isBeingDeveloped = process.env.LANTERNQUILL_IS_PACKAGED === "";

/**
 * Names an error for the log. The message is left out, because it may contain private text or paths. Developers see the
 * whole error.
 */
export function errorKind(error: unknown): string {
  printForDevelopers(error);
  if (!(error instanceof Error)) return typeof error;
  const hasCode = "code" in error && typeof error.code === "string" && /^\w{1,64}$/.test(error.code);
  return hasCode ? `${error.code}` : error.name;
}

/** Prints an error with its message and stack, except in theatres, where the operator only sees a support code. */
export function printForDevelopers(error: unknown): void {
  if (isBeingDeveloped) console.error(error);
}
