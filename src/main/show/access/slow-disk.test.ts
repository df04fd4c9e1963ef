/*
 * Runs a show on fake time against a package store whose recovery writes each take six seconds.
 * The clock moves only when the test advances it, so each answer can be checked while a write is
 * still running and again after it has finished.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { emptyShow, importedShow } from "../../../../tests/builders/running-show";
import { offlineVerifierOf } from "../../../../tools/sample-show/offline-verifier";
import { dispatchOperatorAction } from "../actions/dispatcher";
import { activatePackage } from "../activation/package-activation";

beforeEach(() => {
  vi.useFakeTimers({ now: new Date("2030-03-10T18:00:00Z") });
  vi.spyOn(console, "warn").mockReturnValue();
});
afterEach(() => {
  vi.useRealTimers();
});

test("a disk that needs six seconds for each write delays the unlock by a second, and blocks no later show", async () => {
  const show = emptyShow({
    packageStore: {
      noteRecoveryState: () => undefined,
      // The third argument of setTimeout becomes the value that the promise resolves with.
      updateRecoveryState: () => new Promise((resolve) => setTimeout(resolve, 6000, { updated: true })),
    },
  });
  activatePackage(show, { ...importedShow(), offlineAdmission: offlineVerifierOf("elsinore") }, new Map());
  const goLive = () => dispatchOperatorAction(show, { type: "go_live", audience: "local" });

  // Not awaited yet: fake timers stand still until they are advanced below, so waiting here would
  // hang.
  const unlocked = show.dozAccess.unlock("elsinore");
  await vi.advanceTimersByTimeAsync(1000);
  await expect(unlocked).resolves.toMatchObject({ ok: true });
  await expect(goLive()).resolves.toMatchObject({ ok: true });

  const ended = dispatchOperatorAction(show, { type: "end_show" });
  await vi.advanceTimersByTimeAsync(5000);
  // After five of the six seconds the write is still running, and End Show already answers with a
  // failure.
  await expect(ended).resolves.toMatchObject({ code: "local_storage_failed" });
  await expect(goLive()).resolves.toMatchObject({ ok: false });
  // Once the disk has caught up, Go Live works without another End Show.
  await vi.advanceTimersByTimeAsync(20_000);
  await expect(goLive()).resolves.toMatchObject({ ok: true });
});
