import type { ShellWindow } from "../../../shell/contract";

const ATTEMPTS = 100;
const PAUSE_MS = 50;

/** JavaScript for any of our pages. True if its scripts have no access to Node.js. */
export const HAS_NO_RUNTIME = `typeof process === "undefined" && typeof require === "undefined"`;

/** JavaScript for a page. True if the element is visible. */
export function isShown(selector: string): string {
  return `(document.querySelector(${JSON.stringify(selector)})?.checkVisibility() ?? false)`;
}

/**
 * Waits until a window's page has loaded. Call this in the same turn that opens the window, or the event may be
 * missed.
 */
export async function waitForWindowLoad({ page }: ShellWindow): Promise<void> {
  await new Promise<void>((resolve, reject) => {
    page.on("loaded", resolve);
    page.on("loadFailed", ({ code, description }) =>
      reject(new Error(`Packaged smoke window failed to load (${code}): ${description}`)),
    );
    page.on("processGone", ({ reason }) =>
      reject(new Error(`Packaged smoke window failed to load (${reason}): Its process has ended.`)),
    );
  });
}

/** Waits until an expression is true, because pages draw new data with a short delay. */
export async function waitForRendererBoolean(window: ShellWindow, expression: string): Promise<void> {
  if (!(await becomesTrue(window, expression))) throw new Error("Packaged renderer state did not settle.");
}

export async function becomesTrue(window: ShellWindow, expression: string): Promise<boolean> {
  for (let attempt = 0; attempt < ATTEMPTS; attempt += 1) {
    if (await isTrue(window, expression)) return true;
    await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
  }
  return false;
}

/** Evaluates an expression in the page. An error counts as false. */
export async function isTrue({ page }: ShellWindow, expression: string): Promise<boolean> {
  return (await page.evaluate(expression).catch(() => false)) === true;
}
