import { cpSync } from "node:fs";
import { expect, vi } from "vitest";
import type { DodazezevOperatorAction } from "../../src/common/contract/operator-action";
import { type PracticeCloud, startPracticeCloud } from "../../tools/practice-cloud/practice-cloud";
import type { PublishedShow } from "../../tools/practice-cloud/published-show";
import type { ShowChannel } from "../../tools/practice-cloud/show-channel";
import { sampleShow } from "../../tools/sample-show/sample-show";
import { createSigningKey } from "../../tools/sample-show/signing-key";
import { CloudStation } from "./cloud-station";
import type { Dice } from "./dice";
import { KeyringDouble } from "./keyring-double";
import { SlowNetwork } from "./slow-network";
import { temporaryFolder } from "./temporary-folder";
import { PASSWORD, TheatreComputer } from "./theatre-computer";
import { pass, until } from "./virtual-time";

const signingKey = createSigningKey();
const keyring = new KeyringDouble();

/** Times in ms: of a message on its way, and to open a connection. One of each is chosen every time. */
const NETWORKS = [
  { name: "an office", delays: [5, 10, 15], openings: [30, 30, 60] },
  { name: "a mobile hotspot", delays: [20, 40, 40, 60, 150], openings: [100, 300, 600, 1000] },
  { name: "a bad hall", delays: [50, 100, 200, 400], openings: [200, 400, 1000, 3000] },
  { name: "a network that stalls", delays: [...Array(20).fill(10), 1000], openings: [30, 30, 1000] },
] as const;

/** A computer on which the program runs with the show open. */
interface Desk {
  readonly folder: string;
  readonly station: CloudStation;
  readonly unplug: () => void;
  /** Script that was open when the operator last gave the password. */
  unlockedScript?: string | undefined;
  /** All texts of each cue that the stage has shown, in order, by the cue's index. */
  readonly shown: Map<number, readonly string[]>;
}

/**
 * A theatre with two computers and a phone in the audience, over a slow network. All operators are the same person, who
 * runs the show at `station`.
 */
export class Evening {
  readonly #network: SlowNetwork;
  readonly #startedAt = Date.now();
  /** What has happened so far, for the message of a failed test. */
  readonly #story: string[] = [];
  #cloud!: PracticeCloud;
  #desk!: Desk;
  #spare!: Desk;
  #version = 0;

  private constructor(readonly dice: Dice) {
    const { name, delays, openings } = dice(NETWORKS);
    this.#network = new SlowNetwork({ delayMs: () => dice(delays), openingMs: () => dice(openings) });
    this.note(`over ${name}`);
  }

  static async begin(dice: Dice): Promise<Evening> {
    vi.spyOn(Math, "random").mockImplementation(() => dice([0.1, 0.3, 0.5, 0.7, 0.9]));
    const evening = new Evening(dice);
    const { open } = evening.#network;
    const sample = sampleShow({ cueCount: 60 });
    // A small show saves time, because the program verifies each correction several times.
    const show = { ...sample, outputs: sample.outputs.slice(0, 1), hasQlabDocuments: false };
    evening.#cloud = await startPracticeCloud({
      signingKey,
      shows: [show],
      password: PASSWORD,
      targetCount: 2,
      open,
    });
    for (const [channel] of evening.#cloud.targets) channel?.openPhone("en");
    evening.show.areTargetsIndependent = dice([true, false]);
    evening.#spare = await evening.#start(temporaryFolder());
    await until(evening.#spare.station.openShow(evening.show.newest.source.jobId));
    evening.#desk = await evening.#start(copyOf(evening.#spare.folder));
    return evening;
  }

  get station(): CloudStation {
    return this.#desk.station;
  }

  get #regions(): readonly ShowChannel[] {
    return this.#cloud.targets.flat();
  }

  /** Phones in the region that the program uses. The others don't follow. */
  get phones(): ShowChannel {
    return this.#regions.find(({ openStreams }) => openStreams > 0) ?? (this.#regions[0] as ShowChannel);
  }

  /** Text on the phones. */
  get phoneText(): string {
    return this.phones.phones[0]?.shown.at(-1) ?? "";
  }

  /** All lines of the script that the phones have. */
  get phoneScript(): readonly (string | undefined)[] {
    return this.show.contentOf(this.phones.contentRevision).lines.map(({ texts }) => texts.en);
  }

  /** All lines of the script that the stage has. */
  get stageScript(): readonly (string | undefined)[] {
    return this.phoneScript.map((_, index) => this.station.textAt(index));
  }

  get show(): PublishedShow {
    return this.phones.show;
  }

  /** What has happened, what the program knows about the phones now, and the state of each region. */
  get story(): string {
    const { session, corrections, packages } = this.station;
    const regions = this.#regions.map(({ openStreams, contentRevision, state }) => ({
      openStreams,
      contentRevision,
      ...state,
    }));
    const now = [session.snapshot(), corrections.snapshot(), packages.snapshot().contentUpdate, ...regions];
    return [...this.#story, ...now.map((state) => JSON.stringify(state)), ""].join("\n");
  }

  note(event: string): void {
    this.#story.push(`${((Date.now() - this.#startedAt) / 1000).toFixed(2)} s: ${event}`);
  }

  async pause(...choicesMs: readonly number[]): Promise<void> {
    await pass(this.dice(choicesMs));
    this.#look();
  }

  get cue(): number {
    return this.station.run.show.projectionState.localProjectionIndex ?? 0;
  }

  get stage() {
    const { blackoutActive: isBlackedOut, showLive: isLive } = this.station.run.show.projectionState;
    return { index: this.cue, isBlackedOut, isLive };
  }

  /** An author corrects a line that comes soon. It reaches the phones at once, or after the operator's approval. */
  correct({ needsApproval }: { readonly needsApproval: boolean }): void {
    const { edit } = this.show;
    if (needsApproval && edit && edit.stage !== "activated") return;
    this.#version += 1;
    const cueIndex = this.cue + this.dice([0, 1, 2]);
    const correction = { cueIndex, texts: { en: `Cue ${cueIndex}, version ${this.#version}` } };
    this.note(`${needsApproval ? "proposed" : "published"}: ${correction.texts.en}`);
    if (needsApproval) this.show.propose(correction);
    else this.#cloud.publish(this.show, correction);
  }

  /** The author takes back the correction that waits for the operator's approval. */
  withdrawCorrection(): void {
    this.note("the author takes back a correction");
    this.show.withdrawEdit();
  }

  /** The operator applies the correction that the console offers, and doesn't wait for the result. */
  applyCorrection(): void {
    const { packages, corrections, run } = this.station;
    const { jobId } = this.show.newest.source;
    const { pending, canApply } = corrections.snapshot();
    const { contentUpdate } = packages.snapshot();
    if (!run.show.showLive) return;
    if (pending && canApply) {
      this.note("approve the correction");
      void corrections.apply(jobId, pending.id);
    } else if (!pending && contentUpdate?.canApply) {
      this.note("apply the published correction");
      void packages.activatePending(jobId);
    } else if (!pending && contentUpdate?.status === "error") {
      this.note("download the correction again");
      void packages.download(jobId);
    }
  }

  /** The next download of a corrected script fails. */
  breakDownload(): void {
    this.note("the next download fails");
    this.#cloud.faults.break("package_download", { status: 503, times: 1 });
  }

  /** Another region of the cloud than the theatre's fails. */
  breakRegion(): void {
    this.note("a region fails");
    this.#cloud.breakTarget(this.#regions.indexOf(this.phones) === 0 ? 1 : 0, { status: 503 });
  }

  mendRegions(): void {
    this.note("all regions work");
    this.#regions.forEach((_, index) => void this.#cloud.mendTarget(index));
  }

  /** The audience must not see an old text of a line again after a newer one. */
  #look(): void {
    const { shown, station } = this.#desk;
    const text = station.textAt(this.cue) ?? "";
    const before = shown.get(this.cue) ?? [];
    if (text === before.at(-1)) return;
    expect(before, this.story).not.toContain(text);
    shown.set(this.cue, [...before, text]);
  }

  /** The operator does something that must take effect at once. */
  async act(action: DodazezevOperatorAction): Promise<void> {
    this.note(JSON.stringify(action));
    const startedAt = Date.now();
    expect(await until(this.station.run.act(action)), this.story).toMatchObject({ ok: true });
    expect(Date.now() - startedAt, this.story).toBe(0);
    this.#look();
  }

  get #script(): string | undefined {
    return this.station.run.show.activePackage?.verified.manifest.packageId;
  }

  /** The program forgets the password when the script is corrected, and asks for it before the next performance. */
  get isPasswordNeeded(): boolean {
    return this.#desk.unlockedScript !== this.#script;
  }

  async unlock(): Promise<void> {
    this.note("password");
    this.#desk.unlockedScript = this.#script;
    expect(await until(this.station.unlock()), this.story).toMatchObject({ ok: true });
    // On a slow network, the phones come later than the answer.
    await this.phonesConnected();
  }

  async phonesConnected(): Promise<void> {
    const giveUpAt = Date.now() + 60_000;
    while (this.station.session.snapshot().status !== "connected") {
      expect(Date.now(), this.story).toBeLessThan(giveUpAt);
      await pass(100);
    }
  }

  /** The program is killed, and started again with what is on the disk. */
  async crash(): Promise<void> {
    this.note("crash");
    const { folder, station, unplug, shown } = this.#desk;
    unplug();
    void station.stop();
    this.#desk = await this.#start(copyOf(folder), shown);
  }

  /** The operator continues on the other computer. */
  switchComputer(): void {
    this.note("the other computer");
    [this.#desk, this.#spare] = [this.#spare, this.#desk];
  }

  async end(): Promise<void> {
    for (const { station, unplug } of [this.#desk, this.#spare]) {
      unplug();
      void station.stop();
    }
  }

  async #start(folder: string, shown: Desk["shown"] = new Map()): Promise<Desk> {
    const cable = new AbortController();
    vi.stubGlobal("fetch", this.#network.connect(cable.signal));
    const computer = new TheatreComputer(folder, signingKey, keyring);
    const station = await until(CloudStation.start(this.#cloud, computer));
    // Nobody looks at the console, and keeping it up to date takes time.
    await until(station.run.windows.closeController());
    return { folder, station, shown, unplug: () => cable.abort() };
  }
}

function copyOf(folder: string): string {
  const copy = temporaryFolder();
  cpSync(folder, copy, { recursive: true });
  return copy;
}
