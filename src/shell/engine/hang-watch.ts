import type { DevToolsSession } from "./devtools-connection";

/** Silence is counted in checks instead of time, so that waking from sleep doesn't look like a hang. */
const LOOK_MS = 500;
const LOOKS_UNTIL_HUNG = 16;
const LOOKS_UNTIL_HOPELESS = 32;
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
  notices: { readonly hung: () => void; readonly recovered: () => void; readonly hopeless: () => void },
): () => void {
  let silentLooks = 0;
  let isAsking = false;
  let another: "idle" | "asked" | "answered" = "idle";
  const ask = () => {
    isAsking = true;
    session
      .call("Runtime.evaluate", { expression: "1" }, 2 ** 31 - 1)
      .then(() => {
        if (silentLooks >= LOOKS_UNTIL_HUNG) notices.recovered();
        silentLooks = 0;
        isAsking = false;
      })
      // The page has gone, which is reported elsewhere.
      .catch(() => undefined);
  };
  const countSilence = () => {
    const before = silentLooks;
    silentLooks += another === "answered" ? WEIGHT_WHEN_ANOTHER_ANSWERS : 1;
    const reaches = (limit: number) => before < limit && silentLooks >= limit;
    if (reaches(LOOKS_UNTIL_HUNG)) notices.hung();
    if (reaches(LOOKS_UNTIL_HOPELESS)) notices.hopeless();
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
  }, LOOK_MS);
  timer.unref();
  return () => clearInterval(timer);
}
