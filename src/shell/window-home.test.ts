import { expect, test } from "vitest";
import { DisplaysDouble, displayDouble } from "../../tests/shell-double/displays-double";
import { WindowHome } from "./window-home";

test("a window that is dragged beyond the edge of its display still belongs to it", () => {
  const { bounds: display } = displayDouble(2);
  const home = new WindowHome(new DisplaysDouble(), display);
  home.moveTo({ ...display, y: display.y + display.height - 40 });
  expect(home.displayId).toBe(2);
});
