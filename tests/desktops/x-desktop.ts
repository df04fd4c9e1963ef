import { openScreen } from "../desktop/screen";
import { startVirtualDesktop } from "../desktop/virtual-desktop";
import type { TestedDesktop } from "./audience-road";

/** A desktop on an X server with this window manager. */
export async function startXDesktop(windowManager: string): Promise<TestedDesktop> {
  const { environment, close, plugIn, unplug } = await startVirtualDesktop({ displays: 2, windowManager });
  Object.assign(process.env, environment);
  const screen = await openScreen();
  return {
    environment,
    colorAt: screen.colorAt,
    useDisplays: (count) => (count === 2 ? plugIn(1) : unplug(1)),
    close: async () => {
      screen.close();
      await close();
    },
  };
}
