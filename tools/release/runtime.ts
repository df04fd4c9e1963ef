import { chmod, copyFile, cp, writeFile } from "node:fs/promises";
import path from "node:path";
import type { Metafile } from "esbuild";
import { name, productName } from "../../package.json";
import { PROGRAM_ENVIRONMENT } from "../program-environment";
import { licences, packagesIn } from "./licences";

/** Packages that are not bundled into the scripts, with the files that are loaded at run time. */
const loadedFiles: Readonly<Record<string, readonly string[]>> = {
  x11: ["lib"],
};

const launcher = `#!/bin/sh
folder=$(dirname "$(readlink -f "$0")")
export ${Object.entries(PROGRAM_ENVIRONMENT)
  .map(([variable, value]) => `${variable}=${value}`)
  .join(" ")}
exec "$folder/node" "$folder/main/index.mjs" "$@"
`;

/** Copies Node.js and the unbundled packages beside the scripts, so that the computer needs no installation of them. */
export async function bringRuntime(programFolder: string, scripts: readonly Metafile[]): Promise<void> {
  const files = Object.entries(loadedFiles).flatMap(([from, names]) =>
    ["package.json", ...names].map((file) => path.join("node_modules", from, file)),
  );
  const packages = [...packagesIn(scripts), ...Object.keys(loadedFiles)];
  const start = path.join(programFolder, name);
  await Promise.all([
    ...files.map((file) => cp(file, path.join(programFolder, file), { recursive: true })),
    copyFile(process.execPath, path.join(programFolder, "node")),
    writeFile(start, launcher).then(() => chmod(start, 0o755)),
    writeFile(
      path.join(programFolder, "licences.txt"),
      `With ${productName} come these works of others, each followed by its licence.\n\n${licences(packages)}`,
    ),
  ]);
}
