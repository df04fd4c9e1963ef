import type { DevToolsSession } from "./devtools-connection";

const TICK_MS = 1_000;
/** Counted in ticks, so that a computer waking from sleep does not take its own pause for a hang. */
const TICKS_UNTIL_HUNG = 8;
const TICKS_UNTIL_HOPELESS = 16;

/** The engine does not tell that a page hangs. So the page is asked for a sign of life all the time. */
export function watchForHang(
  session: DevToolsSession,
  notices: { readonly hung: () => void; readonly recovered: () => void; readonly hopeless: () => void },
): () => void {
  let unansweredTicks = 0;
  let isAsking = false;
  const timer = setInterval(() => {
    if (isAsking) {
      unansweredTicks += 1;
      if (unansweredTicks === TICKS_UNTIL_HUNG) notices.hung();
      if (unansweredTicks === TICKS_UNTIL_HOPELESS) notices.hopeless();
      return;
    }
    isAsking = true;
    session
      .call("Runtime.evaluate", { expression: "1" }, 2 ** 31 - 1)
      .then(() => {
        if (unansweredTicks >= TICKS_UNTIL_HUNG) notices.recovered();
        unansweredTicks = 0;
        isAsking = false;
      })
      // The page is gone; whoever watches it knows.
      .catch(() => undefined);
  }, TICK_MS);
  timer.unref();
  return () => clearInterval(timer);
}
