/** Names an error for the log. The message is left out, because it may contain private text or paths. */
export function errorKind(error: unknown): string {
  if (!(error instanceof Error)) return typeof error;
  const hasCode = "code" in error && typeof error.code === "string" && /^\w{1,64}$/.test(error.code);
  return hasCode ? `${error.code}` : error.name;
}
