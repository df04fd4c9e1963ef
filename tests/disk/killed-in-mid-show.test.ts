/*
 * Plays a show in a separate process, kills it at a random moment and starts the same computer
 * again within the test, several times over one folder. The test first activates a show of 1000
 * cues. Each player process then continues from what is on disk and prints the cues it has saved.
 * After the kill, the restarted computer is compared with the last printed cue.
 */
import { spawn } from "node:child_process";
import { once } from "node:events";
import path from "node:path";
import { setTimeout as pause } from "node:timers/promises";
import { fileURLToPath } from "node:url";
import { build } from "esbuild";
import { beforeEach, expect, test } from "vitest";
import { createSigningKey } from "../../tools/sample-show/signing-key";
import { KeyringDouble } from "../builders/keyring-double";
import { temporaryFolder } from "../builders/temporary-folder";
import { PASSWORD, TheatreComputer } from "../builders/theatre-computer";

const KILLS = 5;
const LONGEST_LIFE_MS = 150;

let folder: string;
beforeEach(() => {
  folder = temporaryFolder();
});

test("after each of several kills, the show continues at the same cue, black and unlocked", {
  timeout: 60_000,
}, async () => {
  const player = path.join(folder, "play-without-end.mjs");
  await build({
    entryPoints: [fileURLToPath(new URL("./play-without-end.ts", import.meta.url))],
    outfile: player,
    bundle: true,
    platform: "node",
    format: "esm",
    logLevel: "warning",
  });
  const signingKey = createSigningKey();
  const keyring = new KeyringDouble();
  const computer = new TheatreComputer(folder, signingKey, keyring);
  const first = await computer.start();
  first.synced.activatePackage(await first.download(computer.station.publish("hamlet", { cueCount: 1000 })));
  await first.access.unlock(PASSWORD);

  const { keyId, privateKey, trustSet } = signingKey;
  // The player must build the same signing key and keyring as the test to open the same folder.
  // Arguments are text, so the keys travel as PEM, JSON and hex.
  const keys = [
    keyId,
    privateKey.export({ type: "pkcs8", format: "pem" }).toString(),
    JSON.stringify(trustSet),
    Buffer.from(keyring.key).toString("hex"),
  ];
  let lastCue = 0;
  for (let kill = 0; kill < KILLS; kill += 1) {
    const writtenCue = await playUntilKilled([player, folder, ...keys]);
    // The player has to get beyond the cue of the previous restart, or the round would prove
    // nothing.
    expect(writtenCue).toBeGreaterThan(lastCue);

    const { show, access, store } = await computer.start();
    lastCue = show.projectionState.localProjectionIndex ?? -1;
    // The next step may also have been saved before the kill.
    const cues = show.activePackage?.verified.cues.cues ?? [];
    // Stage directions are passed over. If cue 7 was printed and cue 8 is a stage direction, the
    // restart may stand at 7 or 9.
    const nextCue = cues.findIndex(({ kind }, cue) => cue > writtenCue && kind !== "stage_direction");
    expect([writtenCue, nextCue]).toContain(lastCue);
    expect(show.projectionState.blackoutActive).toBe(true);
    expect(access.allowsLocal()).toBe(true);
    expect((await store.loadActive())?.metadata.offlineLedgerEvents.at(-1)?.sequence).toBe(lastCue);
  }
});

/** Returns the last cue that the process has reported. */
async function playUntilKilled(programArguments: readonly string[]): Promise<number> {
  const process = spawn(globalThis.process.execPath, programArguments, {
    stdio: ["ignore", "pipe", "inherit"],
  });
  let output = "";
  process.stdout.setEncoding("utf8").on("data", (text: string) => {
    output += text;
  });
  // Unlike "exit", "close" comes after the output has been read to its end, so the last printed
  // cue isn't missed.
  const closed = once(process, "close");
  await Promise.race([once(process.stdout, "data"), closed]);
  await pause(Math.random() * LONGEST_LIFE_MS);
  process.kill("SIGKILL");
  expect(await closed).toEqual([null, "SIGKILL"]);
  return Number(output.trimEnd().split("\n").at(-1));
}
