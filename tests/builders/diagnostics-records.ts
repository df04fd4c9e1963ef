import type { LocalDiagnostics } from "../../src/main/diagnostics/local-diagnostics";

/**
 * Waits until every record is written. On a busy computer, a single flush may time out. Further ones return immediately
 * if there is nothing left.
 */
export async function settled(log: LocalDiagnostics): Promise<void> {
  for (let wait = 0; wait < 20; wait += 1) await log.flush(1000);
}

/** Returns the records on disk without the fields that all records of a run share. */
export async function recordsOf(log: LocalDiagnostics): Promise<readonly object[]> {
  await settled(log);
  const { records } = await log.readUploadStorage();
  return records.map((record) => {
    const { timestamp, build, runId, ...rest } = record as Record<string, unknown>;
    return rest;
  });
}
