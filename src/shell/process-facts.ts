import { readFileSync } from "node:fs";
import { homedir, tmpdir } from "node:os";
import path from "node:path";
import type { ProcessFacts, ShellPlatform } from "./contract";

interface Manifest {
  readonly name: string;
  readonly productName: string;
  readonly version: string;
}

export interface ProgramFacts extends ProcessFacts {
  readonly manifest: Manifest;
}

export function readProcessFacts(): ProgramFacts {
  const mainScript = path.dirname(path.resolve(process.argv[1] ?? "."));
  const manifestFolder = findManifest(mainScript);
  const manifest: Manifest = JSON.parse(readFileSync(path.join(manifestFolder, "package.json"), "utf8"));
  return {
    manifest,
    platform: process.platform as ShellPlatform,
    isPackaged: process.env.LANTERNQUILL_IS_PACKAGED === "1",
    isAppStoreBuild: false,
    applicationVersion: manifest.version,
    shellVersion: process.versions.node,
    executablePath: process.execPath,
    folders: {
      resources: manifestFolder,
      mainScript,
      applicationData: applicationDataFolder(),
      home: homedir(),
      temporary: tmpdir(),
    },
    commandLineSwitch,
  };
}

/** Default folder for this user's data, unless the program sets another one. */
export function defaultUserDataFolder({ commandLineSwitch, folders, manifest }: ProgramFacts): string {
  return path.resolve(
    commandLineSwitch("user-data-dir") || path.join(folders.applicationData, manifest.name),
  );
}

function commandLineSwitch(name: string): string | null {
  const given = process.argv.slice(2).find((text) => text === `--${name}` || text.startsWith(`--${name}=`));
  return given === undefined ? null : given.slice(name.length + 3);
}

function findManifest(folder: string): string {
  for (let candidate = folder; ; candidate = path.dirname(candidate)) {
    try {
      readFileSync(path.join(candidate, "package.json"));
      return candidate;
    } catch (error) {
      if (candidate === path.dirname(candidate)) throw error;
    }
  }
}

function applicationDataFolder(): string {
  const home = homedir();
  if (process.platform === "darwin") return path.join(home, "Library", "Application Support");
  if (process.platform === "win32") return process.env.APPDATA ?? path.join(home, "AppData", "Roaming");
  const configured = process.env.XDG_CONFIG_HOME;
  return configured && path.isAbsolute(configured) ? configured : path.join(home, ".config");
}
