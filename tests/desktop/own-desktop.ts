// Gives each file of window tests its own desktop, so that the files can run in parallel.
import { afterAll } from "vitest";
import { startVirtualDesktop } from "./virtual-desktop";

export const desktop = await startVirtualDesktop();
Object.assign(process.env, desktop.environment);
afterAll(desktop.close);
