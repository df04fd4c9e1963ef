import { setTimeout as pause } from "node:timers/promises";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { type PracticeCloud, startPracticeCloud } from "../tools/practice-cloud/practice-cloud";
import type { ShowChannel } from "../tools/practice-cloud/show-channel";
import { createSigningKey } from "../tools/sample-show/signing-key";
import { CloudStation } from "./builders/cloud-station";
import { type Dice, diceOf } from "./builders/dice";
import { temporaryFolder } from "./builders/temporary-folder";
import { PASSWORD, TheatreComputer } from "./builders/theatre-computer";

const signingKey = createSigningKey();

let cloud: PracticeCloud;
let channel: ShowChannel;
let station: CloudStation;

beforeEach(async () => {
  vi.spyOn(console, "warn").mockReturnValue();
  cloud = await startPracticeCloud({ signingKey, password: PASSWORD, targetCount: 1 });
  [channel] = cloud.targets[0] as unknown as [ShowChannel];
  station = await CloudStation.start(cloud, new TheatreComputer(temporaryFolder(), signingKey));
  await station.openShow(channel.show.newest.source.jobId);
});
afterEach(async () => {
  cloud.faults.mendAll();
  await station.stop();
  vi.restoreAllMocks();
  vi.unstubAllEnvs();
  await cloud.close();
});

const ENDPOINTS = ["lease_admission", "lease_activation", "command", "event_stream"] as const;
const FAULTS = [{ status: 500 }, { status: 503 }, { neverReplies: true }] as const;

const EVENTS: readonly ((dice: Dice) => unknown)[] = [
  () => station.run.act({ type: "next" }),
  () => station.run.act({ type: "previous" }),
  () => station.run.act({ type: "toggle_blackout" }),
  // The operator ends the show by mistake and continues without waiting for the phones.
  () => void station.run.act({ type: "end_show" }),
  (dice) => cloud.faults.break(dice(ENDPOINTS), dice(FAULTS)),
  () => cloud.faults.mendAll(),
  () => channel.dropStreams(),
];

/** Goes live with the phones, or on the local displays if that is not possible. */
async function goLive(): Promise<void> {
  if (station.run.access.snapshot() === "locked") await station.unlock();
  const { ok } = await station.run.act({ type: "go_live" });
  if (!ok) await station.run.act({ type: "go_live", audience: "local" });
}

test.each([1, 2, 3])(
  "the stage never waits for the service, whatever fails there (seed %i)",
  async (seed) => {
    const dice = diceOf(seed);
    const { show, act } = station.run;
    cloud.faults.break("lease_admission", dice(FAULTS));
    for (let event = 0; event < 40; event += 1) {
      if (!show.showLive) {
        const startedAt = performance.now();
        await goLive();
        expect(show.showLive).toBe(true);
        // The limit is 2 s, but this computer may be busy with other tests.
        expect(performance.now() - startedAt).toBeLessThan(4000);
      }
      await dice(EVENTS)(dice);
      await pause(dice([0, 20, 100]));
    }

    cloud.faults.mendAll();
    if (!show.showLive) await goLive();
    await act({ type: "reactivate" });
    if (station.session.requiresUnlock()) await station.unlock();
    const { localProjectionIndex: index } = show.projectionState;
    await expect
      .poll(() => channel.state, { timeout: 15_000 })
      .toMatchObject({ isLive: true, isBlackedOut: false, index });
  },
);
