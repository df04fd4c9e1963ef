import { randomUUID } from "node:crypto";
import { mkdir } from "node:fs/promises";
import path from "node:path";
import { promisify } from "node:util";
import { createOfflineEvent } from "@lanternquill/projection-core/session/offline-ledger";
import { expect, test, vi } from "vitest";
import { newStation } from "../../../../tests/builders/new-station";
import { LatestPlace } from "./latest-place";

/** A file can't grow beyond this size, as on a full disk. */
const MAX_FILE_BYTES = 4096;

vi.mock("node:fs", async (importOriginal) => {
  const fs = await importOriginal<typeof import("node:fs")>();
  const writeFully = promisify(fs.write);
  const write = {
    [promisify.custom]: (file: number, bytes: Buffer, offset: number, length: number, position: number) =>
      writeFully(file, bytes, offset, Math.min(length, MAX_FILE_BYTES - position), position),
  };
  return { ...fs, write: Object.assign(() => undefined, write) };
});

test("on a full disk, the latest cue is saved without the offline events, and not in a file that can't be written", async () => {
  const { rootDir, station } = newStation(Date.now);
  await mkdir(path.join(rootDir, "latest-place-2"));
  const place = new LatestPlace({ rootDir, secrets: station.secrets });
  const ids = { tenantId: randomUUID(), showId: "hamlet", jobId: randomUUID() };
  const state = {
    packageId: randomUUID(),
    revisionId: "1",
    blackoutActive: false,
    notedAt: new Date().toISOString(),
  };
  for (let cue = 1; cue <= 20; cue += 1) {
    const offlineEvents = Array.from({ length: cue }, () =>
      createOfflineEvent({ ...ids, commandType: "blackout" }),
    );
    place.write({ ...state, activeCue: cue, offlineEvents });
    const read = async () => (await new LatestPlace({ rootDir, secrets: station.secrets }).read())?.activeCue;
    await expect.poll(read).toBe(cue);
  }
});
