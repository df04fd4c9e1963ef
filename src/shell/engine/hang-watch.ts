import type { DevToolsSession } from "./devtools-connection";

/** Silence is counted in looks, so that a computer waking from sleep does not take its own pause for a hang. */
const LOOK_MS = 500;
const LOOKS_UNTIL_HUNG = 16;
const LOOKS_UNTIL_HOPELESS = 32;
/**
 * As many looks does one count in which another page has answered: then it is not the computer that is slow. The
 * audience waits for its page 2.5 s in place of 8.
 */
const WEIGHT_WHEN_ANOTHER_ANSWERS = 4;

/**
 * The engine does not tell that a page hangs. So the page is asked for a sign of life all the time. `askAnother` asks
 * a page that has nothing to do. It rejects where the page itself may be at work for some seconds.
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
      // The page is gone; whoever watches it knows.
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
