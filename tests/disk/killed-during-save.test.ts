/*
 * Bundles the endless saver, starts it as a separate process, kills it at a random moment and
 * reads what it left on disk with the same classes that wrote it. Four stations run side by side,
 * each in its own folder. A station's rounds follow one another, so later rounds save over what an
 * earlier kill left behind.
 */
import { spawn } from "node:child_process";
import { once } from "node:events";
import path from "node:path";
import { setTimeout as pause } from "node:timers/promises";
import { fileURLToPath } from "node:url";
import { build } from "esbuild";
import { beforeAll, expect, test } from "vitest";
import { OperatorPreferences } from "../../src/main/preferences/operator-preferences";
import { NativeProjectionPresetStore } from "../../src/main/projection/settings-on-disk";
import { showPackageDocuments } from "../builders/show-package-documents";
import { temporaryFolder } from "../builders/temporary-folder";

const ROUNDS = 16;
const AT_ONCE = 4;
const LONGEST_LIFE_MS = 40;

const folder = temporaryFolder();
const saver = path.join(folder, "save-without-end.mjs");
beforeAll(async () => {
  await build({
    entryPoints: [fileURLToPath(new URL("./save-without-end.ts", import.meta.url))],
    outfile: saver,
    bundle: true,
    platform: "node",
    format: "esm",
    logLevel: "warning",
  });
});

test("after a kill at any moment of a save, every record is complete", { timeout: 30_000 }, async () => {
  await Promise.all(
    Array.from({ length: AT_ONCE }, async (_, station) => {
      // 16 rounds shared by 4 stations make 4 rounds for each.
      for (let round = 0; round < ROUNDS / AT_ONCE; round += 1) {
        await killWhileSaving(path.join(folder, `station-${station}`));
      }
    }),
  );
});

async function killWhileSaving(stationFolder: string): Promise<void> {
  const process = spawn(globalThis.process.execPath, [saver, stationFolder], {
    stdio: ["ignore", "pipe", "inherit"],
  });
  const ended = once(process, "exit");
  // The first output means that everything has been saved once, so complete records must exist
  // after the kill. If the process ends early, the wait ends too, and the check of the exit fails.
  await Promise.race([once(process.stdout, "data"), ended]);
  await pause(Math.random() * LONGEST_LIFE_MS);
  process.kill("SIGKILL");
  // No exit code, only the signal: the process was still running when it was killed.
  expect(await ended).toEqual([null, "SIGKILL"]);

  // An incomplete record counts as missing.
  const { manifest, profiles } = showPackageDocuments();
  const presets = new NativeProjectionPresetStore({
    rootDir: path.join(stationFolder, "presets"),
    appBuildId: "1.2.3",
    now: () => Date.parse(manifest.createdAt),
  });
  expect(Array.from((await presets.load(manifest, profiles)).keys())).toEqual(["main"]);
  const preferences = new OperatorPreferences(path.join(stationFolder, "windows.json"));
  expect(preferences.operatorPreferences()).toHaveProperty("lowGlareMode");
}
