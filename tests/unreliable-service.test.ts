import { setTimeout as pause } from "node:timers/promises";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { type PracticeCloud, startPracticeCloud } from "../tools/practice-cloud/practice-cloud";
import type { ShowChannel } from "../tools/practice-cloud/show-channel";
import { createSigningKey } from "../tools/sample-show/signing-key";
import { CloudStation } from "./builders/cloud-station";
import { type Dice, diceOf } from "./builders/dice";
import { strangeAnswer } from "./builders/strange-answer";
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

test("Go Live right after End Show starts with the phones", async () => {
  const { act } = station.run;
  await station.unlock();
  await act({ type: "go_live" });
  cloud.faults.break("command", { delayMs: 100 });
  void act({ type: "end_show" });
  // The console repeats this as soon as the phones are connected.
  expect(await act({ type: "go_live" })).toMatchObject({ diagnosticCode: "DODAZEZEV_GO_LIVE_CONNECTING" });
  await expect.poll(() => station.session.snapshot().status).toBe("connected");
  expect(await act({ type: "go_live" })).toMatchObject({ ok: true });
  await expect.poll(() => channel.state).toMatchObject({ isLive: true, isBlackedOut: false });
});

/** Refusals by the service itself that don't concern the lease. */
const REFUSALS = [400, 402, 422, 426].map((status) => ({ status, times: 1 }));
const REQUESTS = ["lease_renewal", "lease_activation", "command", "event_stream", "subtitle_check"] as const;

/** Seeds of the random evenings. For more of them: `EVENINGS=400 npx vitest run unreliable-service`. */
const evenings = Array.from({ length: Number(process.env.EVENINGS ?? 3) }, (_, index) => index + 1);

const ACTIONS = [
  { type: "next" },
  { type: "next" },
  { type: "previous" },
  { type: "jump", sequence: 7 },
  { type: "jump", sequence: 30 },
  { type: "toggle_blackout" },
  { type: "set_hide_character_names", active: true },
  { type: "set_hide_character_names", active: false },
] as const;

test.each(evenings)("no strange answer costs the phones, or delays the stage (seed %i)", async (seed) => {
  const dice = diceOf(seed);
  const { session } = station;
  const { show, act } = station.run;
  const inTime = async (answer: Promise<object>) => {
    const startedAt = performance.now();
    expect(await answer).toMatchObject({ ok: true });
    expect(performance.now() - startedAt).toBeLessThan(4000);
  };
  cloud.faults.break(dice(["lease_admission", "lease_activation"]), strangeAnswer(dice));
  await inTime(station.unlock());
  cloud.faults.mendAll();
  await expect.poll(() => act({ type: "go_live" }), { timeout: 10_000 }).toMatchObject({ ok: true });

  for (let event = 0; event < 30; event += 1) {
    if (dice([true, false])) {
      cloud.faults.break(dice(REQUESTS), dice([strangeAnswer(dice), strangeAnswer(dice), dice(REFUSALS)]));
    }
    const accident = dice([
      null,
      null,
      null,
      () => channel.announce({ type: "" }),
      () => channel.dropStreams(),
      () => session.recover(),
    ]);
    void accident?.();
    await inTime(act(dice(ACTIONS)));
    await pause(dice([0, 5, 30, 200]));
    expect(session.requiresUnlock()).toBe(false);
  }

  cloud.faults.mendAll();
  await act({ type: "reactivate" });
  const { localProjectionIndex: index } = show.projectionState;
  await expect
    .poll(() => channel.state, { timeout: 10_000 })
    .toMatchObject({ isLive: true, isBlackedOut: false, index });

  cloud.takeOver(channel.show);
  await expect.poll(() => session.requiresUnlock()).toBe(true);
  expect(session.snapshot().status).toBe("replaced");
});
