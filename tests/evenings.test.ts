import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { type PracticeCloud, startPracticeCloud } from "../tools/practice-cloud/practice-cloud";
import type { ShowChannel } from "../tools/practice-cloud/show-channel";
import { createSigningKey } from "../tools/sample-show/signing-key";
import { CloudStation } from "./builders/cloud-station";
import { type Dice, diceOf } from "./builders/dice";
import { SlowNetwork } from "./builders/slow-network";
import { temporaryFolder } from "./builders/temporary-folder";
import { PASSWORD, TheatreComputer } from "./builders/theatre-computer";
import { pass, replaceClocks, until, VIRTUAL_TIME } from "./builders/virtual-time";

const signingKey = createSigningKey();

/** Time that a request or reply takes, in ms. */
const NETWORKS = {
  "an ordinary network": [5, 10, 10, 15],
  "a mobile hotspot": [20, 40, 40, 60, 150],
  "a bad hall": [50, 100, 200, 400],
  "a network that stalls": [10, 10, 10, 10, 10, 10, 10, 10, 10, 10, 10, 10, 10, 10, 10, 1000],
} as const;

const PAUSES_MS = [0, 30, 100, 300, 1000, 3000, 3000, 20_000] as const;

const ACTIONS = [
  { type: "next" },
  { type: "next" },
  { type: "next" },
  { type: "next" },
  { type: "previous" },
  { type: "jump", sequence: 7 },
  { type: "jump", sequence: 30 },
  { type: "toggle_blackout" },
  { type: "toggle_blackout" },
  { type: "set_hide_character_names", active: true },
  { type: "set_hide_character_names", active: false },
  { type: "start_intermission" },
  { type: "end_intermission" },
] as const;

/** Actions that wait for the phones. All others must take effect at once. */
const WAITS_FOR_PHONES: ReadonlySet<string> = new Set(["start_intermission", "end_intermission"]);

/** An operator at a theatre computer, and a phone in the audience. */
class Evening {
  /** What has happened so far, for the message of a failed test. */
  readonly story: string[] = [];

  private constructor(
    readonly dice: Dice,
    readonly cloud: PracticeCloud,
    readonly station: CloudStation,
  ) {}

  static async begin(seed: number): Promise<Evening> {
    const dice = diceOf(seed);
    vi.spyOn(Math, "random").mockImplementation(() => dice([0.1, 0.3, 0.5, 0.7, 0.9]));
    const network = new SlowNetwork(() => dice(delays));
    const delays = dice(Object.values(NETWORKS));
    vi.stubGlobal("fetch", network.fetch);
    const { open } = network;
    const cloud = await startPracticeCloud({ signingKey, password: PASSWORD, targetCount: 1, open });
    const computer = new TheatreComputer(temporaryFolder(), signingKey);
    const station = await until(CloudStation.start(cloud, computer));
    const evening = new Evening(dice, cloud, station);
    await until(station.openShow(evening.channel.show.newest.source.jobId));
    expect(await until(station.unlock())).toMatchObject({ ok: true });
    // The cloud may take longer than the program makes the operator wait.
    while (station.session.snapshot().status !== "connected") await pass(100);
    return evening;
  }

  get channel(): ShowChannel {
    const [[channel] = []] = this.cloud.targets;
    return channel as ShowChannel;
  }

  async act(action: { readonly type: string }): Promise<void> {
    this.story.push(JSON.stringify(action));
    const acted = this.station.run.act(action);
    if (WAITS_FOR_PHONES.has(action.type)) return void acted;
    const startedAt = Date.now();
    expect(await until(acted), this.story.join("\n")).toMatchObject({ ok: true });
    expect(Date.now()).toBe(startedAt);
  }

  async pause(ms: number): Promise<void> {
    this.story.push(`${ms} ms`);
    await pass(ms);
  }

  get stage() {
    const { localProjectionIndex, blackoutActive, showLive } = this.station.run.show.projectionState;
    return { index: localProjectionIndex, isBlackedOut: blackoutActive, isLive: showLive };
  }
}

/** For more evenings: `EVENINGS=400 npx vitest run evenings`. To play one again: `EVENING=17 npx vitest run evenings`. */
const { EVENING, EVENINGS = "20" } = process.env;
const seeds = EVENING ? [Number(EVENING)] : Array.from({ length: Number(EVENINGS) }, (_, index) => index + 1);

beforeEach(async () => {
  vi.useFakeTimers(VIRTUAL_TIME);
  await replaceClocks();
  vi.spyOn(console, "warn").mockReturnValue();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
  vi.restoreAllMocks();
});

test.each(seeds)("on evening %i, the phones end up at the line on the stage", async (seed) => {
  const evening = await Evening.begin(seed);
  const { dice, station } = evening;
  await evening.act({ type: "go_live" });
  for (let count = 0; count < 20; count += 1) {
    await evening.pause(dice(PAUSES_MS));
    await evening.act(dice(ACTIONS));
    expect(station.session.requiresUnlock()).toBe(false);
  }
  await evening.pause(60_000);
  expect(evening.channel.state, evening.story.join("\n")).toMatchObject(evening.stage);
  await until(station.stop());
});
