import type { DevToolsSession } from "./devtools-connection";

/** Silence is counted in checks instead of time, so that waking from sleep doesn't look like a hang. */
const CHECK_INTERVAL_MS = 500;
const CHECKS_UNTIL_HUNG = 16;
const CHECKS_UNTIL_UNRECOVERABLE = 32;
/**
 * A check counts this many times if another page has answered, since the computer isn't just slow then. So a hung
 * audience page is detected after 2.5 s instead of 8 s.
 */
const WEIGHT_WHEN_ANOTHER_ANSWERS = 4;

/**
 * Detects a page that hangs by calling it repeatedly, because the engine doesn't report hangs. `askAnother` calls an
 * idle page for comparison, and rejects if the watched page may legitimately be busy for some seconds.
 */
export function watchForHang(
  session: Pick<DevToolsSession, "call">,
  askAnother: () => Promise<unknown>,
  callbacks: {
    readonly hung: () => void;
    readonly recovered: () => void;
    readonly unrecoverable: () => void;
  },
): () => void {
  let silentChecks = 0;
  let isAsking = false;
  let another: "idle" | "asked" | "answered" = "idle";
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
    const before = silentChecks;
    silentChecks += another === "answered" ? WEIGHT_WHEN_ANOTHER_ANSWERS : 1;
    const reaches = (limit: number) => before < limit && silentChecks >= limit;
    if (reaches(CHECKS_UNTIL_HUNG)) callbacks.hung();
    if (reaches(CHECKS_UNTIL_UNRECOVERABLE)) callbacks.unrecoverable();
  };
  const timer = setInterval(() => {
    if (isAsking) countSilence();
    else ask();
    if (another === "asked") return;
    another = "asked";
    askAnother().then(
      () => {
        another = "answered";
      },
      () => {
        another = "idle";
      },
    );
  }, CHECK_INTERVAL_MS);
  timer.unref();
  return () => clearInterval(timer);
}
