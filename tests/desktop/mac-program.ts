import { writeFileSync } from "node:fs";
import { createRequire } from "node:module";
import path from "node:path";
import { startApplication } from "../../src/main/application/start-up";
import { createShell } from "../../src/shell/create-shell";
import { SystemUpdaterDouble } from "../shell-double/system-updater-double";

// Starts the program as on macOS, with doubles for what Linux lacks: the system's updater, which records what it would
// install, and the native module.

const { extensions } = createRequire(import.meta.url);
const loadNative = extensions[".node"];
extensions[".node"] = (module, file) =>
  (file.endsWith("ruzu-rud-aviv.node") ? extensions[".js"] : loadNative)?.(module, file);

const shell = await createShell();
const updater = new SystemUpdaterDouble(() => {
  const [archive] = updater.staged;
  if (archive) writeFileSync(path.join(shell.application.userDataFolder, "installed-update.zip"), archive);
  shell.application.quit();
});
await startApplication({ ...shell, facts: { ...shell.facts, platform: "darwin" }, updater });
