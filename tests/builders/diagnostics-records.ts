import type { LocalDiagnostics } from "../../src/main/diagnostics/local-diagnostics";

/** Done when every line is written: on a busy computer one wait is not enough, and the later ones end at once. */
export async function settled(log: LocalDiagnostics): Promise<void> {
  for (let wait = 0; wait < 20; wait += 1) await log.flush(1000);
}

/** The records on disk, each without what all records of a run share. */
export async function recordsOf(log: LocalDiagnostics): Promise<readonly object[]> {
  await settled(log);
  const { records } = await log.readUploadStorage();
  return records.map((record) => {
    const { timestamp, build, runId, ...rest } = record as Record<string, unknown>;
    return rest;
  });
}
