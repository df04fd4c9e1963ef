import { expect, test } from "vitest";
import { monitorName, withDistinctLabels, withoutPanels } from "./displays";

const desktop = { width: 3840, height: 1080 };
const left = { x: 0, y: 0, width: 1920, height: 1080 };
const right = { x: 1920, y: 0, width: 1920, height: 1080 };
/** `stretches` contains the start and end of the panel at the left, right, top and bottom edge. */
const none = { left: 0, right: 0, top: 0, bottom: 0, stretches: [0, 0, 0, 0, 0, 0, 0, 0] };

test.each([
  {
    name: "a bar at the top of the left display",
    panel: { ...none, top: 30, stretches: [0, 0, 0, 0, 0, 1919, 0, 0] },
    leftArea: { x: 0, y: 30, width: 1920, height: 1050 },
    rightArea: right,
  },
  {
    name: "a bar at the bottom of the right display",
    panel: { ...none, bottom: 40, stretches: [0, 0, 0, 0, 0, 0, 1920, 3839] },
    leftArea: left,
    rightArea: { ...right, height: 1040 },
  },
  {
    name: "a dock at the left edge of the right display, counted from the desktop's edge",
    panel: { ...none, left: 1990, stretches: [0, 1079, 0, 0, 0, 0, 0, 0] },
    leftArea: left,
    rightArea: { ...right, x: 1990, width: 1850 },
  },
])("$name only reduces the work area of that display", ({ panel, leftArea, rightArea }) => {
  expect(withoutPanels(left, [panel], desktop)).toEqual(leftArea);
  expect(withoutPanels(right, [panel], desktop)).toEqual(rightArea);
});

test.each(["\n       ", "\0\0\0\0\0\0\0\0", "\n\0\0\0\0\0\0\0"])(
  "a monitor's name ends at the first control character: %j",
  (filling) => {
    const description = Buffer.alloc(128);
    description.writeUInt32BE(0xfc, 72);
    description.write(`MW550${filling}`, 77, "latin1");
    expect(monitorName(description)).toBe("MW550");
  },
);

test("two projectors of the same model are labelled with their outputs", () => {
  const displays = [
    { label: "MW550", socket: "HDMI-1" },
    { label: "Laptop", socket: "eDP-1" },
    { label: "MW550", socket: "HDMI-2" },
  ];
  const labels = withDistinctLabels(displays).map(({ label }) => label);
  expect(labels).toEqual(["MW550 (HDMI-1)", "Laptop", "MW550 (HDMI-2)"]);
});
