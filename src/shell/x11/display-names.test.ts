import { expect, test } from "vitest";
import type { WaylandOutput } from "../wayland-outputs";
import { DisplayNames } from "./display-names";

const output = (name: string, x: number): WaylandOutput => ({
  bounds: { x, y: 0, width: 1536, height: 864 },
  name,
  description: `Screen at ${name}`,
});
/** In the pixels of the X server, which are smaller here than the desktop's units. */
const area = (x: number) => ({ x, y: 0, width: 1920, height: 1080 });

test("a display of a Wayland desktop keeps its name, whatever number the X server gives it", async () => {
  let outputs = [output("eDP-1", 0), output("HDMI-1", 1536)];
  const names = new DisplayNames(async () => outputs);
  expect(await names.of("XWAYLAND1", area(1920), 3840)).toMatchObject({ name: "HDMI-1" });
  // It drops out and returns, and the X server knows of that before the desktop tells.
  outputs = [output("eDP-1", 0)];
  const returned = names.of("XWAYLAND2", area(1920), 3840);
  outputs = [output("eDP-1", 0), output("HDMI-1", 1536)];
  expect(await returned).toMatchObject({ name: "HDMI-1", description: "Screen at HDMI-1" });
  // Once known, it does not change with what the desktop says in between.
  outputs = [];
  expect(await names.of("XWAYLAND2", area(0), 3840)).toMatchObject({ name: "HDMI-1" });
  expect(await names.of("HDMI-2", area(0), 3840)).toEqual({ name: "HDMI-2", description: "" });
});
