import { spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import { text } from "node:stream/consumers";
import { isDeepStrictEqual } from "node:util";
import { build, type Plugin } from "esbuild";
import { IMPORTED_PROFILE, launchOn, OWN_PROFILE, profileOn, writeComputer } from "./profile-launch";

export type ImportCrashReport = {
  /** Number of disk operations of one import, which was killed at each of them. */
  readonly operations: number;
  readonly recoveryOperations: number;
  /** Number of kills after which the profile was the old one, and after which it was the new one. */
  readonly before: number;
  readonly imported: number;
};

const AT_ONCE = 4;

/**
 * Kills the program during the import of another profile, at each of its disk operations. Then kills the next start,
 * too, which has to recover. The start after that must find either the complete old profile or the complete new one.
 * Otherwise throws.
 */
export async function killWhileImporting(): Promise<ImportCrashReport> {
  const folder = await mkdtemp(path.join(tmpdir(), "import-crash-test-"));
  const script = await buildLaunch(folder);
  const newComputer = async () => {
    const computer = await mkdtemp(path.join(folder, "computer-"));
    writeComputer(computer);
    return computer;
  };
  const launch = (computer: string, answer: "import" | "start", diesAt = 0) =>
    launchOnce([script, computer, answer], diesAt);

  const untouched = await newComputer();
  const operations = (await launch(untouched, "import")) ?? 0;
  assertProfile(untouched, [IMPORTED_PROFILE]);

  // The last operation but one completes the journal. A kill before it has to restore the old profile.
  const cutOff = await newComputer();
  await launch(cutOff, "import", operations - 1);
  const recoveryOperations = (await launch(cutOff, "start")) ?? 0;
  assertProfile(cutOff, [OWN_PROFILE]);

  const outcomes = await inParallel(Math.max(operations, recoveryOperations), async (round) => {
    const computer = await newComputer();
    // Covers each operation of the longer run once, and repeats those of the shorter one.
    await launch(computer, "import", round < operations ? round + 1 : operations - 1);
    await launch(computer, "start", (round % recoveryOperations) + 1);
    await launchOn(computer, false);
    const outcome = assertProfile(computer, [OWN_PROFILE, IMPORTED_PROFILE]);
    await rm(computer, { recursive: true });
    return outcome;
  });
  await rm(folder, { recursive: true });
  const imported = outcomes.filter((outcome) => outcome === IMPORTED_PROFILE).length;
  return { operations, recoveryOperations, imported, before: outcomes.length - imported };
}

function assertProfile<Profile>(computer: string, allowed: readonly Profile[]): Profile {
  const found = profileOn(computer);
  const profile = allowed.find((one) => isDeepStrictEqual(one, found));
  if (!profile) throw new Error(`A start found ${JSON.stringify(found)}. See ${computer}`);
  return profile;
}

/** Returns the number of disk operations, or null if the process was killed. */
async function launchOnce(programArguments: readonly string[], diesAt: number): Promise<number | null> {
  const child = spawn(process.execPath, programArguments, {
    stdio: ["ignore", "pipe", "inherit"],
    env: { ...process.env, DIES_AT_OPERATION: String(diesAt) },
  });
  const [output, [status, signal]] = await Promise.all([text(child.stdout), once(child, "close")]);
  if (signal === "SIGKILL") return null;
  if (status !== 0) throw new Error(`A start failed: ${programArguments.join(" ")}`);
  return Number(output);
}

async function inParallel<Result>(
  rounds: number,
  run: (round: number) => Promise<Result>,
): Promise<Result[]> {
  const results: Result[] = [];
  const runLane = async (_: unknown, lane: number) => {
    for (let round = lane; round < rounds; round += AT_ONCE) results.push(await run(round));
  };
  await Promise.all(Array.from({ length: AT_ONCE }, runLane));
  return results;
}

/** Builds the program's own code with file functions that kill the process. */
async function buildLaunch(folder: string): Promise<string> {
  const script = path.join(folder, "launch-once.mjs");
  const dyingDisk: Plugin = {
    name: "dying disk",
    setup: ({ onResolve }) =>
      onResolve({ filter: /^node:fs\/promises$/ }, ({ importer }) =>
        importer.endsWith("dying-disk.ts") ? null : { path: path.resolve("tools/crash-test/dying-disk.ts") },
      ),
  };
  await build({
    entryPoints: ["tools/crash-test/launch-once.ts"],
    outfile: script,
    bundle: true,
    platform: "node",
    format: "esm",
    logLevel: "warning",
    plugins: [dyingDisk],
  });
  return script;
}
