import { writeFileSync } from "node:fs";
import { createRequire } from "node:module";
import path from "node:path";
import { startApplication } from "../../src/main/application/start-up";
import { createShell } from "../../src/shell/create-shell";
import { SystemUpdaterDouble } from "../shell-double/system-updater-double";

// The program as on macOS, on the desktop of a test. What macOS has and Linux lacks is played: the system's updater,
// which writes down what it would install, and the native module, which is a script here.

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
