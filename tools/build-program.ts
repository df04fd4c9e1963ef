import { existsSync } from "node:fs";
import { cp, mkdir, rename, rm, writeFile } from "node:fs/promises";
import path from "node:path";
import { pathToFileURL } from "node:url";
import { TEXT_LOCALES } from "@lanternquill/texts/text-table";
import { translations } from "@lanternquill/texts/translations";
import { type BuildOptions, type BuildResult, build, type OutputFile, type Plugin } from "esbuild";
import { languageScript } from "../src/common/page-address";
import { IMPORTER_FILENAME } from "../src/main/qlab/authoring/importer/run-importer";
import { SELECTION_IMPORTER_SCRIPT } from "../src/main/qlab/authoring/importer/selection-importer-script";
import nativeLegalCopy from "./native-legal-copy.json";
import { readReleaseRecords, writeResources } from "./release/release-records";
import { bringRuntime } from "./release/runtime";

// A program folder contains the main script, the bridges and the pages, each in its own subfolder. In a packaged
// program it also serves as the resources folder, with package.json and the build identity.
export function programFolder({ isPackaged = false } = {}): string {
  // Each run of the window tests has its own folder, so that several can run side by side.
  const buildFolder = process.env.LANTERNQUILL_BUILD_FOLDER ?? "build";
  return `${buildFolder}/${isPackaged ? "packaged-program" : "program"}`;
}

interface ProgramOptions {
  /** Builds the program as users get it, with the build profile and the release trust of the deployment. */
  readonly isPackaged?: boolean;
  /** File with the addresses, build profile and public keys of the service that the program uses. */
  readonly deploymentFile?: string;
  /** Output folder. Programs for different services need different folders. */
  readonly folder?: string;
}

type Built = BuildResult<{ metafile: true }>;

const everywhere = {
  bundle: true,
  metafile: true,
  tsconfig: "tsconfig.json",
  logLevel: "warning",
  legalComments: "none",
  // Keeps non-ASCII letters as they are, because escapes would double the size of the translations.
  charset: "utf8",
} as const satisfies BuildOptions;

const inPages = {
  ...everywhere,
  platform: "browser",
  target: "chrome120",
  format: "iife",
  minify: true,
  define: { "process.env.NODE_ENV": '"production"' },
  alias: { "@lanternquill/texts/translations": "./packages/texts/translations-in-pages.ts" },
} as const satisfies BuildOptions;

const inMainProcess = {
  ...everywhere,
  platform: "node",
  format: "esm",
  target: "node20",
  // All other packages are bundled, because loading their many files would delay the start.
  external: ["x11"],
  outExtension: { ".js": ".mjs" },
  alias: { "@lanternquill/texts/translations": "./packages/texts/translations-in-main-process.ts" },
} satisfies BuildOptions;

/** Page files that are copied without a build step, from the source tree to the folder of the pages. */
const pageFiles: readonly (readonly [from: string, to: string])[] = [
  ["src/renderer/controller/index.html", "controller/index.html"],
  ["src/renderer/controller/qlab/qlab-panel.css", "controller/qlab-panel.css"],
  [
    "packages/shared-ui/projection-canvas/projection-v1-renderer.css",
    "controller/projection-v1-renderer.css",
  ],
  ["src/renderer/projection/index.html", "projection/index.html"],
  [
    "packages/shared-ui/projection-canvas/projection-v1-renderer.css",
    "projection/projection-v1-renderer.css",
  ],
];

/** Returns the program folder. */
export async function buildProgram({
  isPackaged = false,
  deploymentFile = "deployment.json",
  folder: finished = programFolder({ isPackaged }),
}: ProgramOptions = {}): Promise<string> {
  const folder = `${finished}.new`;
  const releaseRecords = isPackaged ? readReleaseRecords(deploymentFile) : null;
  await rm(folder, { recursive: true, force: true });
  await mkdir(folder, { recursive: true });
  const pageOptions = { ...inPages, sourcemap: sourceMaps(isPackaged) };
  if (releaseRecords) writeResources(folder, releaseRecords.buildProfile);
  const scripts = await Promise.all([
    buildVerificationScript(`${folder}/main`),
    buildMainScript("src/main/index.ts", `${folder}/main`, { releaseRecords, deploymentFile }),
    build({
      ...pageOptions,
      entryPoints: ["src/bridge/controller-bridge.ts", "src/bridge/projection-bridge.ts"],
      outdir: `${folder}/bridge`,
    }),
    build({
      ...pageOptions,
      entryPoints: ["src/renderer/controller/index.tsx", "src/renderer/projection/index.ts"],
      outdir: `${folder}/renderer`,
      outbase: "src/renderer",
    }),
    // Style sheets that import others.
    build({
      ...inPages,
      entryPoints: {
        "controller/shared-operator-workspace":
          "packages/shared-ui/operator-console/shared-operator-workspace.css",
        "controller/styles": "src/renderer/controller/styles.css",
        "controller/workspace": "src/renderer/controller/workspace.css",
        "projection/styles": "src/renderer/projection/styles.css",
      },
      outdir: `${folder}/renderer`,
    }),
  ]);
  await writeLanguageScripts(`${folder}/renderer`);
  await Promise.all([
    ...pageFiles.map(([from, to]) => cp(from, `${folder}/renderer/${to}`)),
    writeFile(`${folder}/${IMPORTER_FILENAME}`, SELECTION_IMPORTER_SCRIPT),
    releaseRecords &&
      bringRuntime(
        folder,
        scripts.map(({ metafile }) => metafile),
      ),
  ]);
  await takePlace(folder, finished);
  return finished;
}

/** Only for developers: `npm start` reads them to print where in the sources an error occurred. */
function sourceMaps(isPackaged: boolean): "external" | false {
  return isPackaged ? false : "external";
}

/** One script for each language: a page loads only its own. */
async function writeLanguageScripts(folder: string): Promise<void> {
  await mkdir(`${folder}/languages`);
  for (const locale of TEXT_LOCALES) {
    // English is part of the pages' own scripts.
    const translation = locale === "en" ? {} : translations[locale];
    const script = `(globalThis.lanternquillTranslations ??= {})["${locale}"] = ${JSON.stringify(translation)};\n`;
    await writeFile(`${folder}/${languageScript(locale)}`, script);
  }
}

/**
 * Builds a main script and the scripts that it imports. Also used by tests, whose main scripts put the program together
 * differently.
 */
export async function buildMainScript(
  entryPoint: string,
  folder: string,
  {
    releaseRecords = null,
    deploymentFile = "deployment.json",
  }: {
    /** Only set for a packaged program. */
    readonly releaseRecords?: ReturnType<typeof readReleaseRecords> | null;
    readonly deploymentFile?: string;
  } = {},
): Promise<Built> {
  await writeTranslations(`${folder}/translations`);
  const scripts = await build({
    ...inMainProcess,
    entryPoints: [entryPoint],
    outdir: folder,
    // Most of the program is only loaded once the browser engine has started.
    splitting: true,
    sourcemap: sourceMaps(releaseRecords !== null),
    write: false,
    define: {
      "process.env.LANTERNQUILL_IS_PACKAGED": releaseRecords ? '"1"' : '""',
      __LNQ_DODAZEZEV_NATIVE_LEGAL_COPY__: JSON.stringify(nativeLegalCopy),
      ...(releaseRecords && {
        __LNQ_DODAZEZEV_BUILD_PROFILE__: JSON.stringify(releaseRecords.buildProfile),
        __LNQ_DODAZEZEV_RELEASE_TRUST__: JSON.stringify(releaseRecords.releaseTrust),
      }),
    },
    plugins: [deploymentFrom(deploymentFile)],
  });
  await writeWithUniqueLines(scripts.outputFiles);
  return scripts;
}

/**
 * Adds empty lines, so that no two scripts have a line number in common. The diagnostics log contains the line of an
 * error, but not the script.
 */
async function writeWithUniqueLines(scripts: readonly OutputFile[]): Promise<void> {
  let lines = 0;
  const isSourceMap = ({ path: file }: OutputFile) => file.endsWith(".map");
  for (const { path: file, text } of scripts.filter((script) => !isSourceMap(script))) {
    const sourceMap = scripts.find((other) => other.path === `${file}.map`);
    if (sourceMap) {
      const { mappings, ...rest } = JSON.parse(sourceMap.text);
      await writeFile(sourceMap.path, JSON.stringify({ ...rest, mappings: ";".repeat(lines) + mappings }));
    }
    // Renamed when complete, because a program in a parallel test may be loading the same script.
    const unfinished = `${file}.${process.pid}`;
    await writeFile(unfinished, "\n".repeat(lines) + text);
    await rename(unfinished, file);
    lines += text.split("\n").length;
  }
}

/** The main process only reads the files of the languages that it needs. */
async function writeTranslations(folder: string): Promise<void> {
  await mkdir(folder, { recursive: true });
  for (const [locale, translation] of Object.entries(translations)) {
    await writeFile(`${folder}/${locale}.json`, JSON.stringify(translation));
  }
}

/** Replaces the folder by renaming, so that a program running from it still finds its files. */
async function takePlace(folder: string, finished: string): Promise<void> {
  const old = `${finished}.old`;
  await rm(old, { recursive: true, force: true });
  if (existsSync(finished)) await rename(finished, old);
  await rename(folder, finished);
  await rm(old, { recursive: true, force: true });
}

/** Redirects imports of the repository's deployment.json to the given file. */
function deploymentFrom(deploymentFile: string): Plugin {
  return {
    name: "deployment",
    setup: ({ onResolve }) =>
      onResolve({ filter: /\/deployment\.json$/ }, () => ({ path: path.resolve(deploymentFile) })),
  };
}

/** Builds the script of the thread that verifies show packages. The program expects it beside its main script. */
export async function buildVerificationWorker(folder: string): Promise<URL> {
  await buildVerificationScript(folder);
  return pathToFileURL(`${folder}/verification-worker.mjs`);
}

function buildVerificationScript(folder: string): Promise<Built> {
  return build({
    ...inMainProcess,
    entryPoints: ["src/main/packages/verification/verification-worker.ts"],
    outdir: folder,
  });
}
