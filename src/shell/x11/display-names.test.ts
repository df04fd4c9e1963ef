import { expect, test } from "vitest";
import type { WaylandOutput } from "../wayland-outputs";
import { DisplayNames } from "./display-names";

const output = (name: string, x: number): WaylandOutput => ({
  bounds: { x, y: 0, width: 1536, height: 864 },
  name,
  description: `Screen at ${name}`,
});
/** In pixels of the X server, which are smaller than the desktop's units here. */
const area = (x: number) => ({ x, y: 0, width: 1920, height: 1080 });

test("a display of a Wayland desktop keeps its name, although the X server's number changes", async () => {
  let outputs = [output("eDP-1", 0), output("HDMI-1", 1536)];
  const names = new DisplayNames(async () => outputs);
  const nameOf = async (name: string, x: number, desktopWidth = 3840) =>
    (await names.of([{ output: name, area: area(x) }], desktopWidth)).get(name)?.name;
  expect(await nameOf("XWAYLAND1", 1920)).toBe("HDMI-1");
  // The display is unplugged and comes back. The X server reports that before the desktop does, and its new width
  // last.
  outputs = [output("eDP-1", 0)];
  expect(await nameOf("XWAYLAND2", 1920)).toBeUndefined();
  outputs = [output("eDP-1", 0), output("HDMI-1", 1536)];
  expect(await nameOf("XWAYLAND2", 1920, 1920)).toBeUndefined();
  expect(await nameOf("XWAYLAND2", 1920)).toBe("HDMI-1");
  // A known name doesn't change with later reports of the desktop.
  outputs = [];
  expect(await nameOf("XWAYLAND2", 0)).toBe("HDMI-1");
  expect(await nameOf("HDMI-2", 0)).toBe("HDMI-2");
});

test("mirrored displays of a Wayland desktop have different names", async () => {
  const names = new DisplayNames(async () => [output("eDP-1", 0), output("HDMI-1", 0)]);
  const places = ["XWAYLAND0", "XWAYLAND1"].map((name) => ({ output: name, area: area(0) }));
  const found = await names.of(places, 1920);
  expect([...found.values()].map(({ name }) => name)).toEqual(["eDP-1", "HDMI-1"]);
});
