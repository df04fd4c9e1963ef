import { expect, test } from "vitest";
import { DisplaysDouble, displayDouble } from "../../tests/shell-double/displays-double";
import { displayAt } from "./audience-backdrops";
import { WindowHome } from "./window-home";

test("a window that is dragged beyond the edge of its display still belongs to it", () => {
  const { bounds: display } = displayDouble(2);
  const home = new WindowHome(new DisplaysDouble(), { bounds: display, display: displayDouble(2) });
  home.moveTo({ ...display, y: display.y + display.height - 40 });
  expect(home.displayId).toBe(2);
});

test("a window that opens on a mirrored display stays there when the displays show different pictures again", () => {
  const displays = new DisplaysDouble();
  const [first, second] = [displayDouble(1), displayDouble(2)];
  displays.change(2, { bounds: first.bounds });
  const home = new WindowHome(displays, {
    bounds: first.bounds,
    display: displayAt(displays.list(), first.bounds, 2),
  });
  displays.change(2, { bounds: second.bounds });
  home.follow(second);
  expect([home.displayId, home.bounds]).toEqual([2, second.bounds]);
});
