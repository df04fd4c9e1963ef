import type { Page } from "playwright-core";
import { expect, vi } from "vitest";

/** Moves the mouse to the upper edge of an output, where its buttons appear, and toggles full screen. */
export async function toggleFullScreen(output: Page): Promise<void> {
  await vi.waitFor(
    async () => {
      await output.mouse.move(300, 300);
      await output.mouse.move(300, 20);
      const toolbar = output.getByRole("toolbar");
      expect(await toolbar.evaluate((bar) => getComputedStyle(bar).pointerEvents)).toBe("auto");
    },
    { timeout: 15_000 },
  );
  await output.getByRole("button", { name: "Toggle fullscreen" }).click();
  await output.mouse.move(300, 300);
}
