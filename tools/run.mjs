// Runs one of the developer tools beside this file: node tools/run.mjs NAME [ARGUMENTS].
// Plain JavaScript, because on a fresh clone nothing is installed yet that could read TypeScript.
import { execFileSync, spawn, spawnSync } from "node:child_process";
import { createHash } from "node:crypto";
import { existsSync, readFileSync, realpathSync, writeFileSync } from "node:fs";
import path from "node:path";
import { fileURLToPath, pathToFileURL } from "node:url";

const root = fileURLToPath(new URL("..", import.meta.url));
process.chdir(root);

const [name, ...toolArguments] = process.argv.slice(2);
if (!name || !existsSync(`tools/${name}.ts`)) {
  console.error(`There is no tool "${name ?? ""}" in the folder tools.`);
  process.exit(2);
}

refuseFilesOfRoot("build");
installPackages();
// The program is delivered with this Node.js version. Tests and measurements with another one would prove little.
const shippedNode = path.join(root, `node_modules/node-linux-${process.arch}/bin/node`);
// `process.execPath` contains no links. If node_modules is one, comparing its plain path would restart this endlessly.
if (existsSync(shippedNode) && process.execPath !== realpathSync(shippedNode)) {
  await installLibraries();
  runAgainWith(shippedNode);
} else await load(name);

/** Builds a script of the folder tools and runs it. Resolves to its exports. */
async function load(name) {
  const { build } = await import("esbuild");
  const outfile = `build/tools/${name}.mjs`;
  await build({
    entryPoints: [`tools/${name}.ts`],
    outfile,
    bundle: true,
    platform: "node",
    format: "esm",
    target: "node20",
    packages: "external",
    tsconfig: "tsconfig.json",
    logLevel: "warning",
  });
  process.argv = [process.execPath, outfile, ...toolArguments];
  return import(pathToFileURL(`${root}/${outfile}`).href);
}

/** Installs the system packages without which the delivered Node.js can't start. */
async function installLibraries() {
  const { installSystemPackages, systemPackages } = await load("system-packages");
  installSystemPackages(systemPackages.forNode);
}

function runAgainWith(node) {
  const PATH = [path.dirname(node), process.env.PATH].join(path.delimiter);
  const child = spawn(node, [fileURLToPath(import.meta.url), name, ...toolArguments], {
    stdio: "inherit",
    env: { ...process.env, PATH },
  });
  for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"]) process.on(signal, () => child.kill(signal));
  child.on("exit", (status) => process.exit(status ?? 1));
}

/** Ends this process if the user can't replace the files in this folder, as after "sudo npm start". */
function refuseFilesOfRoot(folder) {
  const notWritable = ["-maxdepth", "2", "!", "-type", "l", "!", "-writable", "-print", "-quit"];
  const { stdout } = spawnSync("find", [folder, ...notWritable], { encoding: "utf8" });
  const file = stdout?.trim();
  if (!file) return;
  console.error(`You can't change ${file}, probably because it was created with sudo. This command helps:`);
  console.error(`sudo chown -R ${process.getuid()} "${root}"`);
  process.exit(1);
}

/** Installs the npm packages when there are none, or when the lock file has changed since. */
function installPackages() {
  const wanted = createHash("sha256").update(readFileSync("package-lock.json")).digest("hex");
  const marker = "node_modules/.installed-from";
  if (existsSync(marker) && readFileSync(marker, "utf8") === wanted) return;
  refuseFilesOfRoot("node_modules");
  console.log("Installing the npm packages …");
  try {
    // Installation scripts aren't needed, and would run with the delivered Node.js, which can't start everywhere yet.
    // The settings of npm, or NODE_ENV=production, may leave out what the tools need.
    const everything = ["--include=dev", "--include=optional"];
    const quietly = ["--no-audit", "--no-fund", "--loglevel=error"];
    execFileSync("npm", ["ci", "--ignore-scripts", ...everything, ...quietly], { stdio: "inherit" });
  } catch {
    console.error(
      "The npm packages could not be installed. Is the npm registry reachable? Then run it again.",
    );
    process.exit(1);
  }
  writeFileSync(marker, wanted);
}
