import { execFile } from "node:child_process";
import { promisify } from "node:util";
import { openScreen } from "../desktop/screen";
import { startVirtualDesktop } from "../desktop/virtual-desktop";
import type { TestedDesktop } from "./audience-road";

const run = promisify(execFile);

/** A desktop on an X server with this window manager. */
export async function startXDesktop(windowManager: string): Promise<TestedDesktop> {
  const { environment, close, plugIn, unplug } = await startVirtualDesktop({ displays: 2, windowManager });
  Object.assign(process.env, environment);
  const screen = await openScreen();
  return {
    environment,
    colorAt: screen.colorAt,
    useDisplays: async (arrangement) => {
      if (arrangement === "mirrored") await run("xrandr", ["--output", "DUMMY1", "--pos", "0x0"]);
      else await (arrangement === "both" ? plugIn(1) : unplug(1));
    },
    close: async () => {
      screen.close();
      await close();
    },
  };
}
