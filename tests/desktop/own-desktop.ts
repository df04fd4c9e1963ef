// Gives each file of window tests a desktop of its own, so that they can run side by side.
import { afterAll } from "vitest";
import { startVirtualDesktop } from "./virtual-desktop";

export const desktop = await startVirtualDesktop();
Object.assign(process.env, desktop.environment);
afterAll(desktop.close);
