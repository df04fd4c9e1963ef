import { setTimeout as pause } from "node:timers/promises";
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { restoreCachedPackage } from "../src/main/show/activation/cached-show";
import { reopenWhenClockIsSet } from "../src/main/show/activation/wrong-date";
import { type Dice, diceOf } from "./builders/dice";
import { replaceParts } from "./builders/running-show";
import { SyncingStation } from "./builders/syncing-station";
import { PASSWORD } from "./builders/theatre-computer";

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

/** Times in ms. The computer's date may be wrong by `errorMs`, the cloud service's never is. */
const clocks = vi.hoisted(() => ({ startedAt: 0, elapsedMs: 0, errorMs: 0 }));
vi.mock("node:os", async (importOriginal) => ({
  ...(await importOriginal<typeof import("node:os")>()),
  uptime: () => 1000 + clocks.elapsedMs / 1000,
}));
const rightNow = () => clocks.startedAt + clocks.elapsedMs;

beforeEach(() => {
  Object.assign(clocks, { startedAt: Date.now(), elapsedMs: 0, errorMs: 0 });
  vi.useFakeTimers({ toFake: ["Date"], now: rightNow() });
  vi.spyOn(console, "warn").mockReturnValue();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** A theatre whose computer crashes, and whose date is often wrong. */
class Season {
  /** Lets the program look at the clock, which it does every few seconds. */
  #checkClock = () => {};
  /** Cue at which each show was left. */
  readonly #cues = new Map<string, number | null>();

  private constructor(
    private station: SyncingStation,
    private readonly dice: Dice,
  ) {}

  static async begin(dice: Dice): Promise<Season> {
    const station = await SyncingStation.start();
    station.cloud.faults.break("package_list", {
      json: (list: object) => ({ ...list, generatedAt: new Date(rightNow()).toISOString() }),
    });
    const season = new Season(station, dice);
    season.#watchClock();
    await season.sync();
    await season.sync();
    return season;
  }

  get show() {
    return this.station.run.show;
  }

  #watchClock(): void {
    void reopenWhenClockIsSet(this.show, {
      askServiceTime: async () => (await this.station.sync.refresh()).ok,
      wait: (ms) =>
        new Promise<void>((resolve) => {
          if (ms < MINUTE) this.#checkClock = resolve;
        }),
    });
  }

  /** Gives the program time to notice a change. */
  async settle(): Promise<void> {
    for (let check = 0; check < 3; check += 1) {
      this.#checkClock();
      await pause(30);
    }
    await expect.poll(() => this.show.packageActivationRunning).toBe(false);
  }

  async findClosedShows(): Promise<readonly unknown[]> {
    await this.settle();
    const { activePackage, cachedPackages } = this.show;
    return activePackage ? cachedPackages.filter(({ cacheStatus }) => cacheStatus !== "ready") : [null];
  }

  /** Compares the open show with the state in which it was left. */
  expectLastCue(): void {
    const { activePackage, projectionState } = this.show;
    const known = this.#cues.get(activePackage?.verified.manifest.packageId ?? "");
    if (known !== undefined) expect(projectionState.localProjectionIndex).toBe(known);
  }

  rememberCue(): void {
    const { activePackage, projectionState } = this.show;
    if (!activePackage) return;
    this.#cues.set(activePackage.verified.manifest.packageId, projectionState.localProjectionIndex);
  }

  setDate(errorMs: number): void {
    clocks.errorMs = errorMs;
    vi.setSystemTime(rightNow() + errorMs);
  }

  async wrongDate() {
    this.setDate(this.dice([-400 * DAY, -DAY, -11 * MINUTE, 11 * MINUTE, 2 * HOUR, DAY, 400 * DAY]));
  }
  async rightDate() {
    this.setDate(0);
  }
  async time() {
    clocks.elapsedMs += this.dice([MINUTE, HOUR, DAY]);
    this.setDate(clocks.errorMs);
  }
  async crash() {
    // Saving the latest cue takes a few milliseconds, or longer on a busy computer.
    await pause(200);
    // Ends everything that would end with the process.
    replaceParts(this.show, { quitDraining: true });
    this.show.recoveryWriter.reset();
    await this.settle();
    this.station = await this.station.restart();
    this.#watchClock();
  }
  async sync() {
    const { sync, earnest, macbeth } = this.station;
    await sync.refresh();
    await sync.download(this.dice([earnest, macbeth]).newest.source.jobId);
  }
  async open() {
    const { packageId } = this.dice(this.show.cachedPackages);
    await restoreCachedPackage(this.show, { packageId });
  }
  unlock = () => this.station.run.access.unlock(PASSWORD);
  live = () => this.station.run.act({ type: "go_live", audience: "local" });
  jump = () => this.station.run.act({ type: "jump", sequence: this.dice([3, 20, 77]) });
  end = () => this.station.run.act({ type: "end_show" });
  refresh = () => this.station.sync.refresh();
  close = () => this.station.cloud.close();
}

const EVENTS = [
  "wrongDate",
  "wrongDate",
  "rightDate",
  "time",
  "crash",
  "crash",
  "sync",
  "open",
  "unlock",
  "live",
  "jump",
  "jump",
  "end",
] as const;

test.each([1, 5])(
  "after crashes and wrong dates (seed %i), every show opens at its last cue as soon as the date is certain",
  async (seed) => {
    const dice = diceOf(seed);
    const season = await Season.begin(dice);
    onTestFinished(season.close);
    for (let count = 1; count <= 25; count += 1) {
      const { show } = season;
      const { activePackage } = show;
      await season[dice(EVENTS)]();
      await season.settle();
      if (season.show !== show || show.activePackage !== activePackage) season.expectLastCue();
      season.rememberCue();
      if (count % 5 > 0) continue;

      season.setDate(0);
      await season.refresh();
      await expect.poll(() => season.findClosedShows(), { timeout: 20_000 }).toEqual([]);
      season.expectLastCue();
      if (season.show.showLive) continue;
      expect(await season.unlock()).toMatchObject({ ok: true });
      expect(await season.live()).toMatchObject({ ok: true });
      season.rememberCue();
    }
  },
  60_000,
);
