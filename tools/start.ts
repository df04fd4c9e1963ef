/*
 * Prepares this computer, builds the program and runs it as a child process, whose exit status
 * becomes that of this script. The steps run strictly in order: a display must exist before the
 * packages and the build, and one signing key then serves the cached sample show, the practice
 * cloud and the trust set handed to the child. A failed build ends the script, while a missing
 * sample show only causes a warning.
 */
import { spawn } from "node:child_process";
import { createInterface } from "node:readline";
import { defaultUserDataFolder, readProcessFacts } from "../src/shell/process-facts";
import { buildProgram, programFolder } from "./build-program";
import { type PracticeCloud, startPracticeCloud } from "./practice-cloud/practice-cloud";
import { PROGRAM_ENVIRONMENT } from "./program-environment";
import { runOnVirtualDesktop } from "./run-on-virtual-desktop";
import { keepShowInCache } from "./sample-show/put-into-cache";
import { developerSigningKey } from "./sample-show/signing-key";
import { withSourcePlaces } from "./source-places";
import { installSystemPackages, systemPackages } from "./system-packages";

/** Option that also starts a practice cloud service on this computer. */
const PRACTICE_CLOUD = "--practice-cloud";

if (!process.env.DISPLAY && process.env.WAYLAND_DISPLAY) {
  console.error("This desktop has no X server. Install the package xwayland, and log in again.");
  process.exit(1);
}
// The nested start must find DISPLAY set, or it would end up in this branch again. The "--" keeps
// npm from taking the options for itself.
if (!process.env.DISPLAY) {
  console.log("There is no display here, so the program starts on a virtual desktop.");
  process.exit(await runOnVirtualDesktop("npm", ["start", "--", ...process.argv.slice(2)]));
}
installSystemPackages(systemPackages.forTheProgram);
try {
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
/**
 * The program doesn't get this script's own option: "--practice-cloud --x" leaves just "--x".
 */
const programArguments = process.argv.slice(2).filter((argument) => argument !== PRACTICE_CLOUD);
const practiceCloud = process.argv.includes(PRACTICE_CLOUD) ? await openPracticeCloud() : null;
console.log("Starting Orrivane Cue Vezevod …");
/**
 * Only stderr is piped, because its lines are rewritten below. In the environment, later entries
 * replace earlier ones of the same name.
 */
const program = spawn(process.execPath, [`${programFolder()}/main/index.mjs`, ...programArguments], {
  stdio: ["inherit", "inherit", "pipe"],
  env: {
    ...process.env,
    ...PROGRAM_ENVIRONMENT,
    LANTERNQUILL_DODAZEZEV_DEV_SHOW_PACKAGE_TRUST: JSON.stringify(signingKey.trustSet),
    ...practiceCloud?.environment,
  },
});
createInterface(program.stderr).on("line", (line) => console.error(withSourcePlaces(line, programFolder())));
// Without these handlers, a signal would end this script before the program's exit is reported.
for (const signal of ["SIGINT", "SIGTERM"] as const) process.on(signal, () => program.kill(signal));
// After a signal the status is null, which results in 1, while a status of 0 is kept.
program.on("exit", (status, signal) => {
  console.log(signal ? `The program was ended by ${signal}.` : `The program ended with status ${status}.`);
  // The last errors are still to be printed.
  setTimeout(() => process.exit(status ?? 1), 200);
});

async function openPracticeCloud(): Promise<PracticeCloud> {
  const cloud = await startPracticeCloud({
    signingKey,
    onRequest({ endpoint, status, refusal }) {
      if (refusal) console.warn(`Practice service: ${endpoint ?? "unknown address"} ${status}, ${refusal}`);
    },
  });
  console.log(`The practice service: ${cloud.webBaseUrl}/dashboard`);
  console.log(`A phone in its audience: ${cloud.webBaseUrl}/phone`);
  return cloud;
}
