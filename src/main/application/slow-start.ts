import { setTimeout as sleep } from "node:timers/promises";
import { nativeUiCopy } from "../../common/texts/native-copy";
import { DODAZEZEV_WINDOW_TITLE } from "../../common/texts/platform-wording";
import type { Shell } from "../../shell/contract";

/** Most starts are over after this time, and the user needs no explanation. */
const NORMAL_START_MS = 3_000;

/** Tells users who start the program again that the first start is still in progress, until it can show a window. */
export function explainSlowStart(
  { application, dialogs, windows }: Pick<Shell, "application" | "dialogs" | "windows">,
  locale: () => string,
): void {
  const start = new AbortController();
  const { signal } = start;
  windows.on("opened", (window) => window.on("firstPaintReady", () => start.abort()));
  application.on("engineUnusable", () => start.abort());
  let isExplained = false;
  application.on("secondLaunch", async () => {
    await sleep(NORMAL_START_MS);
    if (signal.aborted || isExplained) return;
    isExplained = true;
    const message = nativeUiCopy(locale()).stillStarting;
    await dialogs
      .messageBox({ kind: "info", title: DODAZEZEV_WINDOW_TITLE, message, buttons: ["OK"], signal })
      .catch(() => undefined);
    isExplained = false;
  });
}
