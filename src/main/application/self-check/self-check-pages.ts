import type { ShellWindow } from "../../../shell/contract";

const ATTEMPTS = 100;
const PAUSE_MS = 50;

/** Runs in any page of ours: true when a script in it has no way to the computer. */
export const HAS_NO_RUNTIME = `typeof process === "undefined" && typeof require === "undefined"`;

/** Runs in a page: whether the operator would see the element. */
export function isShown(selector: string): string {
  return `(document.querySelector(${JSON.stringify(selector)})?.checkVisibility() ?? false)`;
}

/** Call it in the turn that opens the window, or its page may have loaded before. */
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

/** Pages draw what they are sent a moment later. */
export async function waitForRendererBoolean(window: ShellWindow, expression: string): Promise<void> {
  if (!(await comesTrue(window, expression))) throw new Error("Packaged renderer state did not settle.");
}

export async function comesTrue(window: ShellWindow, expression: string): Promise<boolean> {
  for (let attempt = 0; attempt < ATTEMPTS; attempt += 1) {
    if (await isTrue(window, expression)) return true;
    await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
  }
  return false;
}

/** What fails in the page is not true. */
export async function isTrue({ page }: ShellWindow, expression: string): Promise<boolean> {
  return (await page.evaluate(expression).catch(() => false)) === true;
}
