/*
 * Makes a fresh Debian in a folder, installs Node.js and npm there, copies the sources from the
 * current folder and runs `npm start` as root. The test then follows the program's output until
 * the start is announced, and opens the console in the controller window.
 */
import { cp, readdir } from "node:fs/promises";
import path from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { name, productName } from "../../package.json";
import { RunningProgram } from "../windows/running-program";
import { openConsole } from "../windows/running-sample-show";
import { FreshDebian } from "./fresh-debian";

const SOURCES = "/opt/sources";
const CERTIFICATES = "/opt/certificates.pem";
const NOT_DOWNLOADED = [".git", "build", "node_modules"];

async function copySources(debian: FreshDebian): Promise<void> {
  // Relative to the working directory, so the test has to run from the root of the sources.
  const files = (await readdir(".")).filter((file) => !NOT_DOWNLOADED.includes(file));
  const copies = files.map((file) => cp(file, path.join(debian.folder, SOURCES, file), { recursive: true }));
  await Promise.all(copies);
}

/** Lets npm trust the same certificates as here, such as that of a company's proxy. */
async function copyCertificates(debian: FreshDebian): Promise<readonly string[]> {
  const certificates = process.env.NODE_EXTRA_CA_CERTS;
  if (!certificates) return [];
  // The path from this computer means nothing inside the other one, so the file is copied and the
  // variable names the copy.
  await cp(certificates, path.join(debian.folder, CERTIFICATES));
  return [`NODE_EXTRA_CA_CERTS=${CERTIFICATES}`];
}

test("with Debian's Node.js and an archive of the sources, `npm start` installs the rest and shows the console on a virtual desktop", async () => {
  const debian = await FreshDebian.create("build/installation/first-start", "trixie");
  onTestFinished(() => debian.close());
  await debian.run(["apt-get", "install", "--yes", "--no-install-recommends", "nodejs", "npm"]);
  await copySources(debian);
  const variables = ["LANTERNQUILL_DEBUGGING_PORT=0", ...(await copyCertificates(debian))];
  const program = await RunningProgram.start({
    userDataFolder: path.join(debian.folder, "root/.config", name),
    command: debian.inside(["env", `--chdir=${SOURCES}`, ...variables, "npm", "start"]),
  });
  // Rejects with the output if the program ends early. Without this, a failed installation would
  // be noticed only after ten minutes of polling.
  const ended = program.ended().then(() => Promise.reject(new Error(program.output)));
  const started = expect.poll(() => program.output, { timeout: 600_000 });
  await Promise.race([started.toContain(`Starting ${productName} …`), ended]);
  await openConsole(await program.page("controller"));
}, 1_200_000);
