import { setTimeout as pause } from "node:timers/promises";
import type { EnginePage } from "./page";

const CHECK_ENGINE_EVERY_MS = 50;

interface FullScreenWindow {
  leaveFullScreen(): void;
  enterFullScreen(): void;
}

/** Pages that are being woken. */
const waking = new WeakSet<EnginePage>();

/**
 * Leaves full screen for a moment if the window was minimised before. The engine ignores that its window is shown again
 * while that is in full screen, and the console would stay black.
 */
export async function wakeEngine(page: EnginePage, window: FullScreenWindow): Promise<void> {
  if (waking.has(page)) return;
  waking.add(page);
  try {
    if (!(await page.believesMinimized())) return;
    window.leaveFullScreen();
    while (await page.believesMinimized()) await pause(CHECK_ENGINE_EVERY_MS);
    window.enterFullScreen();
  } finally {
    waking.delete(page);
  }
}
