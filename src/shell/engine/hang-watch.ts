import type { DevToolsSession } from "./devtools-connection";

/** Silence is counted in checks instead of time, so that waking from sleep doesn't look like a hang. */
const CHECK_INTERVAL_MS = 500;
const CHECKS_UNTIL_HUNG = 16;
const CHECKS_UNTIL_UNRECOVERABLE = 32;
/**
 * A check of a page that is never busy for long counts this many times if another page has answered. So a hung audience
 * page is detected after 2.5 s instead of 8 s.
 */
const WEIGHT_IF_NEVER_BUSY = 4;

/**
 * Detects a page that hangs by calling it repeatedly, because the engine doesn't report hangs. `askAnother` calls an
 * idle page for comparison. While that one is silent, too, the computer is overloaded, and replacing a page would only
 * make it worse. It rejects if the comparison proves nothing, for example because pages may be waiting for the disk.
 */
export function watchForHang(
  session: Pick<DevToolsSession, "call">,
  { askAnother, mayBeBusy }: { askAnother(): Promise<unknown>; mayBeBusy(): boolean },
  callbacks: {
    readonly hung: () => void;
    readonly recovered: () => void;
    readonly unrecoverable: () => void;
  },
): () => void {
  let silentChecks = 0;
  let isAsking = false;
  let another: "unknown" | "silent" | "answers" = "unknown";
  const ask = () => {
    isAsking = true;
    session
      .call("Runtime.evaluate", { expression: "1" }, 2 ** 31 - 1)
      .then(() => {
        if (silentChecks >= CHECKS_UNTIL_HUNG) callbacks.recovered();
        silentChecks = 0;
      })
      // The call fails if the page navigates meanwhile. It also fails if the page has gone, which is reported elsewhere.
      .catch(() => undefined)
      .finally(() => {
        isAsking = false;
      });
  };
  const countSilence = () => {
    if (another === "silent") return;
    const before = silentChecks;
    silentChecks += another === "answers" && !mayBeBusy() ? WEIGHT_IF_NEVER_BUSY : 1;
    const reaches = (limit: number) => before < limit && silentChecks >= limit;
    if (reaches(CHECKS_UNTIL_HUNG)) callbacks.hung();
    if (reaches(CHECKS_UNTIL_UNRECOVERABLE)) callbacks.unrecoverable();
  };
  const timer = setInterval(() => {
    if (isAsking) countSilence();
    else ask();
    if (another === "silent") return;
    another = "silent";
    askAnother().then(
      () => {
        another = "answers";
      },
      () => {
        another = "unknown";
      },
    );
  }, CHECK_INTERVAL_MS);
  timer.unref();
  return () => clearInterval(timer);
}
