/*
 * Wraps a virtual X desktop with two displays for the audience checks. Colours are read from the X
 * screen, and xrandr places the outputs.
 */
import { execFile } from "node:child_process";
import { promisify } from "node:util";
import { openScreen } from "../desktop/screen";
import { startVirtualDesktop } from "../desktop/virtual-desktop";
import { announceScale, type TestedDesktop } from "./audience-tests";

const run = promisify(execFile);

/** Starts an X server with this window manager. */
export async function startXDesktop(windowManager: string): Promise<TestedDesktop> {
  const { environment, close, plugIn, unplug } = await startVirtualDesktop({ displays: 2, windowManager });
  // Must come before the screen is opened, which gets no environment passed to it.
  Object.assign(process.env, environment);
  const screen = await openScreen();
  return {
    environment,
    colorAt: screen.colorAt,
    arrangeDisplays: async (arrangement) => {
      if (arrangement === "first") return unplug(1);
      const [first, second] = { both: [0, 1920], exchanged: [1920, 0], mirrored: [0, 0] }[arrangement];
      // The second output has to be connected before xrandr can place it, as it may have been
      // unplugged by "first".
      await plugIn(1);
      await run("xrandr", [
        "--output",
        "DUMMY0",
        "--pos",
        `${first}x0`,
        "--output",
        "DUMMY1",
        "--pos",
        `${second}x0`,
      ]);
    },
    setScale: async (scale) => {
      await announceScale(scale);
      return scale;
    },
    close: async () => {
      // The screen's connection ends before the X server it belongs to.
      screen.close();
      await close();
    },
  };
}
