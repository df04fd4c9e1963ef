import { randomUUID } from "node:crypto";
import { afterAll, afterEach, beforeEach } from "vitest";
import type { PracticeCloud, PracticeCloudOptions } from "../../tools/practice-cloud/practice-cloud";
import type { PublishedShow } from "../../tools/practice-cloud/published-show";
import { sampleShow } from "../../tools/sample-show/sample-show";
import { ProgramWithCloud } from "./program-with-cloud";

/**
 * Starts one program for all tests of a file, and a new one after a failed test. Clears the cloud's faults before each
 * test.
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

/**
 * Publishes a show that the program has never seen. The number in its title distinguishes it from shows of earlier
 * tests.
 */
export function publishNewShow(cloud: PracticeCloud, description = sampleShow()): PublishedShow {
  const number = cloud.shows.length + 1;
  return cloud.addShow({
    ...description,
    title: `${description.title} ${number}`,
    packageId: randomUUID(),
    source: {
      ...description.source,
      showId: `show-${number}`,
      projectId: randomUUID(),
      jobId: randomUUID(),
    },
  });
}
