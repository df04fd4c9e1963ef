// Runs a command on a desktop without hardware: npm run virtual-desktop -- COMMAND
import { runOnVirtualDesktop } from "./run-on-virtual-desktop";

const [command, ...parameters] = process.argv.slice(2);
if (!command) {
  console.error("Name a command to run on the virtual desktop: npm run virtual-desktop -- npm start");
  process.exit(2);
}
process.exit(await runOnVirtualDesktop(command, parameters));
