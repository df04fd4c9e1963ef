/**
 * Rejects if the engine doesn't finish in time. The work itself isn't cancelled. `what` completes the error message.
 */
export function within<Result>(limitMs: number, what: string, work: Promise<Result>): Promise<Result> {
  let timer: NodeJS.Timeout | undefined;
  const limit = new Promise<never>((_, reject) => {
    timer = setTimeout(
      () => reject(new Error(`The browser engine did not ${what} within ${limitMs} ms.`)),
      limitMs,
    );
  });
  return Promise.race([work, limit]).finally(() => clearTimeout(timer));
}
