import { spawn } from "node:child_process";
import { defaultUserDataFolder, readProcessFacts } from "../src/shell/process-facts";
import { buildProgram, programFolder } from "./build-program";
import { keepShowInCache } from "./sample-show/put-into-cache";
import { developerSigningKey } from "./sample-show/signing-key";
import { installSystemPackages, systemPackages } from "./system-packages";

if (!process.env.DISPLAY) {
  console.error("There is no display here. On a virtual one: npm run virtual-desktop -- npm start");
  process.exit(1);
}
try {
  installSystemPackages(systemPackages.forTheProgram);
  await buildProgram();
} catch (error) {
  console.error(error instanceof Error ? error.message : error);
  process.exit(1);
}
const signingKey = developerSigningKey();
const facts = readProcessFacts();
try {
  await keepShowInCache({ facts, userDataFolder: defaultUserDataFolder(facts), signingKey });
} catch (error) {
  console.warn(`The sample show is missing: ${error instanceof Error ? error.message : error}`);
}
console.log("Starting Orrivane Cue Vezevod …");
const program = spawn(process.execPath, [`${programFolder()}/main/index.mjs`, ...process.argv.slice(2)], {
  stdio: "inherit",
  env: { ...process.env, LANTERNQUILL_DODAZEZEV_DEV_SHOW_PACKAGE_TRUST: JSON.stringify(signingKey.trustSet) },
});
for (const signal of ["SIGINT", "SIGTERM"] as const) process.on(signal, () => program.kill(signal));
program.on("exit", (status, signal) => {
  console.log(signal ? `The program was ended by ${signal}.` : `The program ended with status ${status}.`);
  process.exit(status ?? 1);
});
