/*
 * Checks that `isCovered` tells neighbouring displays apart when a fractional scale has shifted
 * their edges. A stub server reports one other window above the output, and each case puts that
 * window on a different display.
 */
import { expect, test } from "vitest";
import type { Rectangle } from "../contract";
import { isCovered } from "./cover";
import { DesktopScale } from "./desktop-scale";
import type { XServer } from "./x-server";

const [OUTPUT, OTHER] = [1, 2];

/** A display server on which another window is above the output in the stacking order. */
function serverWith(other: Rectangle, scale: DesktopScale): XServer {
  const replyWith =
    (result: object) =>
    (...request: readonly unknown[]) =>
      (request.at(-1) as (error: null, result: object) => void)(null, result);
  return {
    // With no value for `_NET_SHOWING_DESKTOP`, `isCovered` goes on to compare the stacked
    // windows.
    numbers: async (_window: number, property: string) =>
      property === "_NET_CLIENT_LIST_STACKING" ? [OUTPUT, OTHER] : [],
    fromPixels: (area: Rectangle) => scale.fromPixels(area),
    client: {
      GetWindowAttributes: replyWith({ mapState: 2 }),
      GetGeometry: replyWith(other),
      TranslateCoordinates: replyWith({ destX: other.x, destY: other.y }),
    },
  } as unknown as XServer;
}

test.each([
  { name: "on the left display", x: 0, covers: false },
  { name: "on the same display", x: 2560, covers: true },
  { name: "on the right display", x: 5120, covers: false },
])("at a scale of 150 %, a window $name covers an output in the middle: $covers", async ({ x, covers }) => {
  const scale = new DesktopScale("Xft.dpi: 144");
  const display = { x: 2560, y: 0, width: 2560, height: 1440 };
  // Rounding there and back turns 2560 into 1707 and then 2561, for x and width alike, so the area
  // ends at 5122, 2 pixels inside the right display.
  const area = scale.toPixels(scale.fromPixels(display));
  expect(await isCovered(serverWith({ ...display, x }, scale), OUTPUT, area)).toBe(covers);
});
