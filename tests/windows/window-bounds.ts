import type { Locator, Page } from "playwright-core";

/**
 * Returns the bounds of a page's window on the desktop. The page itself may not know them: on a slow computer, its
 * `screenX` and `screenY` can stay 0.
 */
export async function windowBounds(page: Page) {
  const session = await page.context().newCDPSession(page);
  const { bounds } = await session.send("Browser.getWindowForTarget");
  await session.detach();
  const { left: x = 0, top: y = 0, width = 0, height = 0 } = bounds;
  return { x, y, width, height };
}

/** Returns the place on the desktop where the real mouse or a finger presses the element. */
export async function middleOnDesktop(element: Locator): Promise<{ readonly x: number; readonly y: number }> {
  const window = await windowBounds(element.page());
  const box = await element.boundingBox();
  if (!box) throw new Error("The element isn't visible.");
  return {
    x: Math.round(window.x + box.x + box.width / 2),
    y: Math.round(window.y + box.y + box.height / 2),
  };
}
