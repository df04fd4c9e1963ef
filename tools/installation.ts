// Installs the Debian package on a fresh Debian and tests it there: npm run installation
import { spawnSync } from "node:child_process";
import { installSystemPackages, systemPackages } from "./system-packages";

if (process.getuid?.() !== 0) {
  console.error("Only root can set up another Debian in a folder. Run it again as root.");
  process.exit(1);
}
const { forTheVirtualDesktop, forTheProgram, forTheDebianPackage, forTheInstallation } = systemPackages;
installSystemPackages([
  ...[...forTheVirtualDesktop, ...forTheProgram],
  ...[...forTheDebianPackage, ...forTheInstallation],
]);
const vitest = ["run", "--project", "installation", ...process.argv.slice(2)];
process.exit(spawnSync("node_modules/.bin/vitest", vitest, { stdio: "inherit" }).status ?? 1);
