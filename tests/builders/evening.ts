import { cpSync } from "node:fs";
import { expect, vi } from "vitest";
import type { DodazezevOperatorAction } from "../../src/common/contract/operator-action";
import type { Phone } from "../../tools/practice-cloud/phone";
import { type PracticeCloud, startPracticeCloud } from "../../tools/practice-cloud/practice-cloud";
import type { PublishedShow } from "../../tools/practice-cloud/published-show";
import type { ShowChannel } from "../../tools/practice-cloud/show-channel";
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
  phone!: Phone;

  private constructor(readonly dice: Dice) {
    const { name, delays, openings } = dice(NETWORKS);
    this.#network = new SlowNetwork({ delayMs: () => dice(delays), openingMs: () => dice(openings) });
    this.note(`over ${name}`);
  }

  static async begin(dice: Dice): Promise<Evening> {
    vi.spyOn(Math, "random").mockImplementation(() => dice([0.1, 0.3, 0.5, 0.7, 0.9]));
    const evening = new Evening(dice);
    const { open } = evening.#network;
    evening.#cloud = await startPracticeCloud({ signingKey, password: PASSWORD, targetCount: 1, open });
    evening.phone = evening.phones.openPhone("en");
    evening.#spare = await evening.#start(temporaryFolder());
    await until(evening.#spare.station.openShow(evening.show.newest.source.jobId));
    evening.#desk = await evening.#start(copyOf(evening.#spare.folder));
    return evening;
  }

  get station(): CloudStation {
    return this.#desk.station;
  }

  get phones(): ShowChannel {
    return this.#cloud.targets[0]?.[0] as ShowChannel;
  }

  get show(): PublishedShow {
    return this.phones.show;
  }

  get story(): string {
    return this.#story.join("\n");
  }

  note(event: string): void {
    this.#story.push(`${((Date.now() - this.#startedAt) / 1000).toFixed(2)} s: ${event}`);
  }

  async pause(...choicesMs: readonly number[]): Promise<void> {
    await pass(this.dice(choicesMs));
  }

  /** The operator does something that must take effect at once. */
  async act(action: DodazezevOperatorAction): Promise<void> {
    this.note(JSON.stringify(action));
    const startedAt = Date.now();
    expect(await until(this.station.run.act(action)), this.story).toMatchObject({ ok: true });
    expect(Date.now() - startedAt, this.story).toBe(0);
  }

  async unlock(): Promise<void> {
    this.note("password");
    expect(await until(this.station.unlock()), this.story).toMatchObject({ ok: true });
    // On a slow network, the phones come later than the answer.
    while (this.station.session.snapshot().status !== "connected") await pass(100);
  }

  /** The program is killed, and started again with what is on the disk. */
  async crash(): Promise<void> {
    this.note("crash");
    const { folder, station, unplug } = this.#desk;
    unplug();
    void station.stop();
    this.#desk = await this.#start(copyOf(folder));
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

  async #start(folder: string): Promise<Desk> {
    const cable = new AbortController();
    vi.stubGlobal("fetch", this.#network.connect(cable.signal));
    const computer = new TheatreComputer(folder, signingKey, keyring);
    const station = await until(CloudStation.start(this.#cloud, computer));
    return { folder, station, unplug: () => cable.abort() };
  }
}

function copyOf(folder: string): string {
  const copy = temporaryFolder();
  cpSync(folder, copy, { recursive: true });
  return copy;
}
