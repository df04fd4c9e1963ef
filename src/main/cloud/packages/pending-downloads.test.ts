/*
 * Fills one PendingDownloads up to both of its limits and checks that a refused download leaves
 * the held ones in place.
 */
import { expect, test } from "vitest";
import { PendingDownloads } from "./pending-downloads";

const MIB = 1024 * 1024;

/** Only the length matters here. */
const download = (mebibytes: number) => ({
  kind: "package" as const,
  archive: { byteLength: mebibytes * MIB } as Uint8Array,
  context: { projectId: "project", jobId: "job" },
});

test("keeps at most 100 shows and 512 MiB, and refuses more without dropping any", () => {
  const pending = new PendingDownloads();
  for (let number = 0; number < 100; number += 1) pending.hold(`${number}`, download(5));
  expect(() => pending.hold("100", download(1))).toThrow();
  // The entry being replaced doesn't count: the other 99 take 495 MiB, so 18 more make 513 and 17
  // exactly 512.
  expect(() => pending.hold("7", download(18))).toThrow();
  pending.hold("7", download(17));
  expect(pending.jobIds()).toHaveLength(100);
  expect(pending.get("7")?.archive.byteLength).toBe(17 * MIB);
});
