import { cp, mkdir, rm } from "node:fs/promises";
import { pathToFileURL } from "node:url";
import { type BuildOptions, build } from "esbuild";
import nativeLegalCopy from "./native-legal-copy.json";

/** The main script, with the folders of the bridges and of the pages beside it. */
export const PROGRAM_FOLDER = "build/program";

const everywhere: BuildOptions = {
  bundle: true,
  tsconfig: "tsconfig.json",
  logLevel: "warning",
  legalComments: "none",
  sourcemap: "linked",
};

const inPages: BuildOptions = {
  ...everywhere,
  platform: "browser",
  target: "chrome120",
  format: "iife",
  minify: true,
  define: { "process.env.NODE_ENV": '"production"' },
};

const inMainProcess: BuildOptions = {
  ...everywhere,
  platform: "node",
  format: "esm",
  target: "node20",
  packages: "external",
  outExtension: { ".js": ".mjs" },
};

/** The pages' files that are taken as they are: from the source tree, to the folder of the pages. */
const pageFiles: readonly (readonly [from: string, to: string])[] = [
  ["src/renderer/controller/index.html", "controller/index.html"],
  ["src/renderer/projection/index.html", "projection/index.html"],
  ["src/renderer/projection/styles.css", "projection/styles.css"],
  [
    "packages/shared-ui/projection-canvas/projection-v1-renderer.css",
    "projection/projection-v1-renderer.css",
  ],
];

export async function buildProgram({ isPackaged = false } = {}): Promise<void> {
  await rm(PROGRAM_FOLDER, { recursive: true, force: true });
  await mkdir(PROGRAM_FOLDER, { recursive: true });
  await Promise.all([
    buildVerificationWorker(`${PROGRAM_FOLDER}/main`),
    build({
      ...inMainProcess,
      entryPoints: ["src/main/index.ts"],
      outdir: `${PROGRAM_FOLDER}/main`,
      define: {
        "process.env.LANTERNQUILL_IS_PACKAGED": isPackaged ? '"1"' : '""',
        __LNQ_DODAZEZEV_NATIVE_LEGAL_COPY__: JSON.stringify(nativeLegalCopy),
      },
    }),
    build({
      ...inPages,
      entryPoints: ["src/bridge/controller-bridge.ts", "src/bridge/projection-bridge.ts"],
      outdir: `${PROGRAM_FOLDER}/bridge`,
      sourcemap: false,
    }),
    build({
      ...inPages,
      entryPoints: ["src/renderer/controller/index.tsx", "src/renderer/projection/index.ts"],
      outdir: `${PROGRAM_FOLDER}/renderer`,
      outbase: "src/renderer",
      sourcemap: false,
    }),
    // The console's sheet, joined from those of its parts.
    build({
      ...inPages,
      entryPoints: ["packages/shared-ui/operator-console/shared-operator-workspace.css"],
      outdir: `${PROGRAM_FOLDER}/renderer/controller`,
      sourcemap: false,
    }),
    ...pageFiles.map(([from, to]) => cp(from, `${PROGRAM_FOLDER}/renderer/${to}`)),
  ]);
}

/** The script of the thread that verifies show packages. The program looks for it beside its main script. */
export async function buildVerificationWorker(folder: string): Promise<URL> {
  await build({
    ...inMainProcess,
    entryPoints: ["src/main/packages/verification-worker.ts"],
    outdir: folder,
  });
  return pathToFileURL(`${folder}/verification-worker.mjs`);
}
