/*
 * Builds a packaged program whose deployment settings a test can change, along with a main script
 * and a native module that let it run as if on macOS. The settings are written first, because the
 * later steps read them from that file.
 */
import { writeFile } from "node:fs/promises";
import { build } from "esbuild";
import deployment from "../../deployment.json";
import { buildMainScript, buildProgram } from "../../tools/build-program";
import { readReleaseRecords } from "../../tools/release/release-records";

const MAIN_SCRIPT = "mac-program";

type MacDeployment = {
  readonly updateOrigin?: string;
  readonly releaseTrust?: Readonly<Record<string, unknown>>;
};

/** Builds the packaged program for a simulated macOS and for the service of a test. */
export async function buildMacProgram(name: string, { releaseTrust, ...changes }: MacDeployment) {
  const folder = `${process.env.LANTERNQUILL_BUILD_FOLDER}/${name}`;
  const deploymentFile = `${folder}.json`;
  // Merged separately, since spreading `changes` alone would replace whole entries. A test can
  // thus change one trust entry and keep the others.
  const trust = { ...deployment.releaseTrust, ...releaseTrust };
  await writeFile(deploymentFile, JSON.stringify({ ...deployment, ...changes, releaseTrust: trust }));
  await buildProgram({ isPackaged: true, folder, deploymentFile });
  const releaseRecords = readReleaseRecords(deploymentFile);
  await buildMainScript(`tests/desktop/${MAIN_SCRIPT}.ts`, `${folder}/main`, {
    releaseRecords,
    deploymentFile,
  });
  // Despite its extension, the output is JavaScript. It works because `mac-program.ts` loads a
  // file of this name with the loader for ".js".
  await build({
    entryPoints: ["tests/desktop/mac-native-module.ts"],
    outfile: `${folder}/ruzu-rud-aviv.node`,
    bundle: true,
    platform: "node",
    format: "cjs",
    logLevel: "warning",
  });
  return { folder, mainScript: MAIN_SCRIPT };
}
