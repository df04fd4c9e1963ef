/*
 * Changes, corrects, syncs and restarts one show at random and checks after each event that the
 * outputs have the settings the operator chose. `expected` is kept by the test itself, next to the
 * program's own settings, and the two are compared as a whole. Edits go through the requests of
 * the operator's window, while packages are published by the computer's station and installed
 * directly. The computer outlives the runs, so settings must survive a restart through what is
 * stored on it.
 */
import { PROJECTION_OUTPUT_IDS, type ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type { ProjectionSettings } from "@lanternquill/projection-core/settings/output-setup";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { DODAZEZEV_IPC } from "../src/common/contract/requests/controller-requests";
import { createWindowAnswers } from "../src/main/requests/answer";
import { closeProjection, openProjection } from "../src/main/requests/projection-requests";
import { registerProjectionSettingsIpc } from "../src/main/requests/settings-requests";
import { type SampleShowOptions, sampleShow } from "../tools/sample-show/sample-show";
import { type Dice, diceOf } from "./builders/dice";
import { temporaryFolder } from "./builders/temporary-folder";
import { PASSWORD, type ProgramRun, TheatreComputer } from "./builders/theatre-computer";

const DAY_MS = 24 * 60 * 60 * 1000;
/** Number of screens of this theatre. The show is made for one. */
const SCREENS = "3";

beforeEach(() => {
  // Only the date is faked. Timers run as usual, so waiting for saved files still works.
  vi.useFakeTimers({ toFake: ["Date"] });
  vi.spyOn(console, "warn").mockReturnValue();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** A theatre in which the same show is set up, corrected, updated and deployed again. */
class Week {
  /**
   * Set by `#start`, so `begin` must be awaited before anything else is called. Each restart
   * replaces it.
   */
  run!: ProgramRun;
  /** Settings of each output as the operator has chosen them. */
  readonly expected = new Map<ProjectionOutputId, ProjectionSettings>();
  readonly #computer = new TheatreComputer(temporaryFolder());
  #revision = 0;
  #deployment = 1;

  constructor(readonly dice: Dice) {}

  async begin(): Promise<void> {
    await this.#start();
    await this.sync();
    for (const outputId of PROJECTION_OUTPUT_IDS) {
      const { preset, setup } = this.settings(outputId);
      // The packages say one screen and the operator says three. A package that overwrites the
      // operator's choice is therefore noticed even before the first random edit.
      await this.#set(outputId, { preset, setup: { ...setup, screenCount: SCREENS } });
    }
  }

  settings(outputId: ProjectionOutputId): ProjectionSettings {
    const settings = this.run.show.projectionSettings.resolve(outputId);
    if (!settings) throw new Error(`The show has no output ${outputId}.`);
    return settings;
  }

  openOutputs(): readonly ProjectionOutputId[] {
    const { outputs } = this.run.windows.getProjectionState();
    return outputs.flatMap(({ open, outputId }) => (open ? [outputId] : []));
  }

  async edit(): Promise<void> {
    const outputId = this.dice(PROJECTION_OUTPUT_IDS);
    const { preset, setup } = this.settings(outputId);
    // The other settings are copied, because the request and `expected` both take the complete
    // settings.
    await this.#set(outputId, {
      preset: {
        ...preset,
        textColor: this.dice(["#ffffff", "#ffe0a0", "#a0e0ff"]),
        language: this.dice(["en", "de", "ja"]),
      },
      setup: { ...setup, offsetYPercent: this.dice([0, 10, 20]) },
    });
  }

  async restore(): Promise<void> {
    const outputId = this.dice(PROJECTION_OUTPUT_IDS);
    await this.#ask("restoreProjectionSettings", { outputId });
    // The expected result is worked out from the baseline. For example, an offset changed to 20
    // goes back to the baseline's value, while the main output stays at "3" screens.
    const baseline = this.run.show.projectionSettings.baseline(outputId);
    if (!baseline) throw new Error(`The show has no output ${outputId}.`);
    const { preset, setup } = baseline;
    // Restoring the baseline doesn't change the number of screens.
    const screenCount = outputId === "main" ? SCREENS : setup.screenCount;
    this.expected.set(outputId, { preset, setup: { ...setup, screenCount } });
  }

  /** Installs a corrected script while the outputs stay open. */
  async correct(): Promise<void> {
    this.run.synced.correctScript(await this.#download({ preserveActiveRuntimeState: true }));
  }

  async sync(): Promise<void> {
    // Unlike a correction, a sync activates a package anew, so the outputs are closed first.
    this.closeOutputs();
    this.run.synced.activatePackage(await this.#download());
    await this.run.access.unlock(PASSWORD);
  }

  async deployAgain(): Promise<void> {
    // Gives the following downloads another job ID, as a new deployment of the same show would
    // have.
    this.#deployment += 1;
    await this.sync();
  }

  async renewAfterExpiry(): Promise<void> {
    await this.#quit();
    // The date moves 400 days while no run is in use, so the next start meets the stored show at a
    // much later date. The sync then brings a package published on the new date.
    vi.setSystemTime(Date.now() + 400 * DAY_MS);
    await this.#start();
    await this.sync();
  }

  async restart(): Promise<void> {
    await this.#quit();
    await this.#start();
  }

  async #quit(): Promise<void> {
    const { projectionAutoSave, preferences, recoveryWriter } = this.run.show;
    // The three writers must finish before the next start reads the folder; otherwise the latest
    // settings could be missing there. The run itself is dropped without being closed.
    await projectionAutoSave.flush();
    await preferences.flushWindowPreferences();
    await recoveryWriter.flush();
  }

  async #start(): Promise<void> {
    this.run = await this.#computer.start();
    const { shell, show, windows, access } = this.run;
    // Each run has its own shell, so the settings requests must be registered again before `#ask`
    // can use them.
    registerProjectionSettingsIpc({ shell, show, ...createWindowAnswers(shell.channel, windows) });
    await access.unlock(PASSWORD);
  }

  openAll(): void {
    for (const [index, outputId] of PROJECTION_OUTPUT_IDS.entries()) {
      // Displays are numbered from 1: the output at index 0 goes to display "1".
      openProjection(this.run.show, { outputId, displayId: `${index + 1}` });
    }
  }

  closeOutputs(): void {
    for (const outputId of PROJECTION_OUTPUT_IDS) closeProjection(this.run.show, { outputId });
  }

  async #set(outputId: ProjectionOutputId, settings: ProjectionSettings): Promise<void> {
    await this.#ask("updateProjectionSettings", { outputId, ...settings });
    // Recorded only after the program has accepted the request; a refused one fails in `#ask`.
    this.expected.set(outputId, settings);
  }

  #download(context?: Parameters<ProgramRun["download"]>[1]) {
    // Each download is a higher revision, even if the deployment stays the same.
    this.#revision += 1;
    const options: SampleShowOptions = { revision: this.#revision };
    const { source } = this.#computer.station.publish("hamlet", options).verified.manifest;
    // The first publication only supplies the source to be changed. Its job ID gets a new start of
    // eight digits: deployment 2 gives "00000002", followed by the old ID from the ninth character
    // on.
    const jobId = `${this.#deployment}`.padStart(8, "0") + source.jobId.slice(8);
    const profiles = sampleShow().profiles.map(({ preset, setup }) => ({
      preset,
      setup: { ...setup, screenCount: "1" as const },
    }));
    const changes = { source: { ...source, jobId }, profiles };
    return this.run.download(this.#computer.station.publish("hamlet", options, changes), context);
  }

  async #ask(request: keyof typeof DODAZEZEV_IPC, argument: object): Promise<void> {
    const controller = this.run.shell.windows.opened.find(({ options }) => !options.isForAudience);
    // Without an operator's window the answer is undefined, which fails this check, too.
    expect(await controller?.page.invoke(DODAZEZEV_IPC[request].name, argument)).toMatchObject({ ok: true });
  }
}

const EVENTS = [
  "edit",
  "edit",
  "restore",
  "correct",
  "sync",
  "deployAgain",
  "renewAfterExpiry",
  "restart",
  "openAll",
  "openAll",
] as const;
/** Events that are allowed during a live show. */
const BEFORE_THE_AUDIENCE: ReadonlySet<string> = new Set(["edit", "restore", "correct"]);

test.each([1, 2, 3])(
  "in a week of random events (seed %i), each screen keeps the operator's settings",
  async (seed) => {
    const week = new Week(diceOf(seed));
    await week.begin();
    const events: string[] = [];
    for (let count = 0; count < 25; count += 1) {
      const event = week.dice(EVENTS);
      events.push(event);
      // Read before the event, because afterwards a correction that closed an output couldn't be
      // told from one that was closed already.
      const open = week.openOutputs();
      await week[event]();
      // All outputs are compared, so an edit that spills over to another output is found. The
      // message lists the events so far.
      const looks = new Map(PROJECTION_OUTPUT_IDS.map((outputId) => [outputId, week.settings(outputId)]));
      expect(looks, events.join(", ")).toEqual(week.expected);
      if (BEFORE_THE_AUDIENCE.has(event)) expect(week.openOutputs(), events.join(", ")).toEqual(open);
    }
  },
);
