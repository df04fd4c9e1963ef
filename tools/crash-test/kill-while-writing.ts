/*
 * Kills writer processes at random moments and checks that a newly opened store finds a state the
 * writer had announced. The writer is bundled once, then the rounds are spread over stations that
 * run side by side, each in its own folder. A round starts one process, kills it, and compares the
 * begin and done lines it printed with what the store loads from disk. The state found is handed
 * to the station's next round, so the rounds of one station must run one after the other.
 */
import { spawn } from "node:child_process";
import { once } from "node:events";
import { mkdir, mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import { text } from "node:stream/consumers";
import { setTimeout as pause } from "node:timers/promises";
import { build } from "esbuild";
import { crashStation, standOf } from "./crash-station";

export type CrashReport = {
  readonly kills: number;
  /** Number of kills that interrupted a write. */
  readonly interruptedWrites: number;
  readonly finishedWrites: number;
};

type Round = Omit<CrashReport, "kills"> & { readonly stand: string | null };

const STATIONS = 4;
const LONGEST_LIFE_MS = 600;

/**
 * Kills processes that store shows and cues, at random moments. After each kill, the cache must contain the state
 * before the last write or after it. Otherwise throws.
 */
export async function killWhileWriting(kills: number): Promise<CrashReport> {
  const folder = await mkdtemp(path.join(tmpdir(), "crash-test-"));
  const writer = path.join(folder, "write-without-end.mjs");
  await build({
    entryPoints: ["tools/crash-test/write-without-end.ts"],
    outfile: writer,
    bundle: true,
    platform: "node",
    format: "esm",
    logLevel: "warning",
  });
  const rounds: Round[] = [];
  const runStation = async (_: unknown, station: number) => {
    const rootDir = path.join(folder, `station-${station}`);
    await mkdir(rootDir);
    let stand: string | null = null;
    // With ten kills, station 1 takes rounds 1, 5 and 9, and station 2 takes 2 and 6.
    for (let round = station; round < kills; round += STATIONS) {
      const outcome: Round = await killOnce(writer, rootDir, stand);
      rounds.push(outcome);
      // The next process writes into the same folder. If it dies before its first done line, this
      // state must still be there.
      stand = outcome.stand;
    }
  };
  await Promise.all(Array.from({ length: STATIONS }, runStation));
  await rm(folder, { recursive: true });
  const sum = (field: "interruptedWrites" | "finishedWrites") =>
    rounds.reduce((total, round) => total + round[field], 0);
  return {
    kills: rounds.length,
    interruptedWrites: sum("interruptedWrites"),
    finishedWrites: sum("finishedWrites"),
  };
}

async function killOnce(writer: string, rootDir: string, standBefore: string | null): Promise<Round> {
  const child = spawn(process.execPath, [writer, rootDir], { stdio: ["ignore", "pipe", "inherit"] });
  // Registered before the pause, because an exit during it would otherwise be missed and the wait
  // below would never end.
  const ended = once(child, "exit");
  const output = text(child.stdout);
  // The random life starts at the first output, so the time Node needs to start does not count. A
  // process that exits without output ends this wait, too.
  await Promise.race([once(child.stdout, "data"), ended]);
  await pause(Math.random() * LONGEST_LIFE_MS);
  child.kill("SIGKILL");
  const [, signal] = await ended;
  if (signal !== "SIGKILL") throw new Error("The writing process ended by itself.");

  const lines = (await output).trimEnd().split("\n");
  const finished = lines.filter((line) => line.startsWith("done "));
  // Without a done line in this round, nothing newer than the previous state was completed.
  const lastFinished = finished.at(-1)?.slice("done ".length) ?? standBefore;
  // The writer waits for each write before it announces the next, so only the last line can be an
  // unfinished begin. After "begin a", "done a", "begin b", both a and b are accepted, because the
  // kill may come before or after b took effect.
  const begun = lines.at(-1)?.startsWith("begin ") ? lines.at(-1)?.slice("begin ".length) : null;
  const stand = await standAfterRestart(rootDir);
  if (stand !== lastFinished && stand !== begun) {
    throw new Error(`A restart found ${stand}. Written was ${lastFinished}, begun ${begun}. See ${rootDir}`);
  }
  return { stand, finishedWrites: finished.length, interruptedWrites: begun ? 1 : 0 };
}

async function standAfterRestart(rootDir: string): Promise<string | null> {
  const store = crashStation(rootDir).openStore();
  const broken = (await store.listCached()).filter(({ status }) => status !== "ready");
  if (broken.length > 0) throw new Error(`A restart found a broken show. See ${rootDir}`);
  const active = await store.loadActive();
  return active && standOf(active, active.metadata.activeCue);
}
