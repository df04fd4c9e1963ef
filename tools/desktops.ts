// Tests on GNOME, KDE and other desktops what the audience sees: npm run desktops
import { spawnSync } from "node:child_process";
import { installSystemPackages, systemPackages } from "./system-packages";

installSystemPackages(Object.values(systemPackages).flat());
const vitest = ["run", "--project", "desktops", ...process.argv.slice(2)];
process.exit(spawnSync("node_modules/.bin/vitest", vitest, { stdio: "inherit" }).status ?? 1);
