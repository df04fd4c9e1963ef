import { afterAll, afterEach, beforeEach } from "vitest";
import type { PracticeCloudOptions } from "../../tools/practice-cloud/practice-cloud";
import { ProgramWithCloud } from "./program-with-cloud";

/**
 * Starts one program for all tests of a file, and a new one after a test that failed. Each test finds the cloud without
 * faults.
 */
export function shareProgramWithCloud(
  options: Partial<PracticeCloudOptions>,
  onStart: (started: ProgramWithCloud) => Promise<void>,
): void {
  let running: ProgramWithCloud | null = null;
  const remove = async () => {
    const ending = running;
    running = null;
    await ending?.remove();
  };
  beforeEach(async () => {
    if (running) return running.cloud.faults.mendAll();
    running = await ProgramWithCloud.start(options);
    await onStart(running);
  });
  afterEach(async ({ task }) => {
    if (task.result?.state === "fail") await remove();
  });
  afterAll(remove);
}
