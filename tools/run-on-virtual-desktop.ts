import { spawn } from "node:child_process";
import path from "node:path";
import { startVirtualDesktop } from "../tests/desktop/virtual-desktop";
import { installSystemPackages, systemPackages } from "./system-packages";

/** Runs a command on a desktop without hardware. Resolves to its exit status. */
export async function runOnVirtualDesktop(command: string, parameters: readonly string[]): Promise<number> {
  installSystemPackages([...systemPackages.forTheProgram, ...systemPackages.forTheVirtualDesktop]);
  // The folder keeps the desktop's keyring. Without it, the program couldn't read its saved shows after a restart.
  const desktop = await startVirtualDesktop({ dataFolder: path.resolve("build/virtual-desktop") });
  console.log(`Virtual desktop with three displays at DISPLAY=${desktop.environment.DISPLAY}`);
  const child = spawn(command, parameters, {
    stdio: "inherit",
    env: { ...process.env, ...desktop.environment },
  });
  for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"] as const) process.on(signal, () => child.kill(signal));
  const status = await new Promise<number | null>((resolve) => child.on("exit", resolve));
  await desktop.close();
  return status ?? 1;
}
