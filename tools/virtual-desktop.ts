// Runs a command on a desktop without hardware: npm run virtual-desktop -- COMMAND
import { spawn } from "node:child_process";
import path from "node:path";
import { startVirtualDesktop } from "../tests/desktop/virtual-desktop";
import { installSystemPackages, systemPackages } from "./system-packages";

const [command, ...parameters] = process.argv.slice(2);
if (!command) {
  console.error("Name a command to run on the virtual desktop: npm run virtual-desktop -- npm start");
  process.exit(2);
}
installSystemPackages([...systemPackages.forTheProgram, ...systemPackages.forTheVirtualDesktop]);
// Without its keyring, the program couldn't read its saved shows after a restart.
const desktop = await startVirtualDesktop({ dataFolder: path.resolve("build/virtual-desktop") });
console.log(`Virtual desktop with three displays at DISPLAY=${desktop.environment.DISPLAY}`);
const child = spawn(command, parameters, {
  stdio: "inherit",
  env: { ...process.env, ...desktop.environment },
});
for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"] as const) process.on(signal, () => child.kill(signal));
child.on("exit", async (status) => {
  await desktop.close();
  process.exit(status ?? 1);
});
