import { spawn } from "node:child_process";
import path from "node:path";
import type { Application, ApplicationEvents } from "./contract";
import { endProcess } from "./end-process";
import type { Browser } from "./engine/browser";
import { isRunning } from "./is-running";
import { defaultUserDataFolder, type ProgramFacts } from "./process-facts";
import { lockFolder } from "./single-instance";
import { TypedEmitter } from "./typed-emitter";
import type { PageWindows } from "./windows";

/** Environment variable with the id of the old process, which must end before the relaunched program starts. */
const PREDECESSOR = "LANTERNQUILL_PREDECESSOR";
const PREDECESSOR_TIMEOUT_MS = 10_000;
const EXIT_TIMEOUT_MS = 5_000;

/** Runs the program from start to quit. */
export class DesktopApplication extends TypedEmitter<ApplicationEvents> implements Application {
  readonly #facts: ProgramFacts;
  readonly #browser: Browser;
  readonly #windows: PageWindows;
  #name: string;
  #userDataFolder: string;
  #sessionDataFolder: string | null = null;
  #ready: Promise<void> | null = null;
  /** Error that makes the user-data folder unusable. */
  #folderFault: unknown = null;
  #isReady = false;
  #isQuitting = false;
  /** Whether `quitting` was emitted. */
  #isEnding = false;

  constructor(facts: ProgramFacts, browser: Browser, windows: PageWindows) {
    super();
    this.#facts = facts;
    this.#browser = browser;
    this.#windows = windows;
    this.#name = facts.manifest.productName;
    this.#userDataFolder = defaultUserDataFolder(facts);
    windows.on("focused", () => this.emit("windowFocused", undefined));
    windows.on("allClosed", () => {
      if (!this.#isQuitting) this.emit("allWindowsClosed", undefined);
    });
    browser.on("died", (end) => this.emit("childProcessGone", { type: "Browser", ...end }));
    browser.on("graphicsProcessDied", (end) => this.emit("childProcessGone", { type: "GPU", ...end }));
    browser.on("unusable", () => this.emit("engineUnusable", undefined));
    // Writing fails when the terminal that the program was started from is closed, which must not end a show.
    for (const stream of [process.stdout, process.stderr]) stream.on("error", () => undefined);
    process.on("uncaughtExceptionMonitor", (error, origin) => {
      const isRejection = origin === "unhandledRejection";
      this.emit("uncaughtError", { error, origin: isRejection ? "rejection" : "exception" });
    });
  }

  get name(): string {
    return this.#name;
  }

  get userDataFolder(): string {
    return this.#userDataFolder;
  }

  get isReady(): boolean {
    return this.#isReady;
  }

  enableSandbox(): void {
    // Nothing to do: the engine always runs its pages in a sandbox, except for the root user, where it can't.
  }

  setName(name: string): void {
    this.#name = name;
  }

  setUserDataFolder(folder: string): void {
    this.#userDataFolder = folder;
  }

  setSessionDataFolder(folder: string): void {
    this.#sessionDataFolder = folder;
  }

  async requestSingleInstanceLock(
    mayReplaceHanging: (signal: AbortSignal) => Promise<boolean>,
  ): Promise<boolean> {
    await predecessorEnded();
    const onSecondLaunch = () => {
      if (!this.#isEnding) this.emit("secondLaunch", undefined);
      return !this.#isEnding;
    };
    try {
      return await lockFolder(this.#userDataFolder, { onSecondLaunch, mayReplaceHanging });
    } catch (error) {
      // Printed, because the message box only shows a code.
      console.error(`The folder ${this.#userDataFolder} can't be used. ${error}`);
      // Returns true so that this process goes on and can report to the user that it cannot start.
      this.#folderFault = error;
      return true;
    }
  }

  whenReady(): Promise<void> {
    this.#ready ??= this.#start();
    return this.#ready;
  }

  quit(): void {
    if (this.#isQuitting) return;
    let isCancelled = false;
    this.emit("quitRequested", {
      cancel: () => {
        isCancelled = true;
      },
    });
    if (isCancelled || this.#isQuitting) return;
    this.#isQuitting = true;
    const windows = this.#windows.list();
    if (!windows.every((window) => window.ask())) {
      this.#isQuitting = false;
      return;
    }
    for (const window of windows) window.destroy();
    // Each window reports that it has closed before the program quits.
    setImmediate(() => {
      this.#isEnding = true;
      this.emit("quitting", undefined);
      const closing = Promise.allSettled([this.#windows.clearDisplays(), this.#browser.close()]);
      void closing.then(() => endProcess(0));
    });
  }

  async closeEngine(): Promise<void> {
    await this.#browser.close();
    // Each page reports that it has ended before this resolves.
    await new Promise((resolve) => setImmediate(resolve));
  }

  exit(status: number): void {
    this.#browser.kill();
    endProcess(status);
  }

  relaunch(programArguments: readonly string[]): void {
    process.once("exit", () => {
      const script = process.argv.slice(1, 2);
      const environment = { ...process.env, [PREDECESSOR]: String(process.pid) };
      const options = { detached: true, stdio: "ignore", env: environment } as const;
      spawn(
        this.#facts.executablePath,
        [...process.execArgv, ...script, ...programArguments],
        options,
      ).unref();
    });
  }

  /** Quits because the desktop session has ended. Exits after a few seconds anyway, since the user can't answer questions. */
  endWithDesktop(): void {
    setTimeout(() => this.exit(1), EXIT_TIMEOUT_MS);
    this.quit();
  }

  async #start(): Promise<void> {
    if (this.#folderFault) throw this.#folderFault;
    await this.#windows.adoptAbandonedBackdrops();
    await this.#browser.start(path.join(this.#sessionDataFolder ?? this.#userDataFolder, "engine"));
    this.#isReady = true;
    // A fault in one part of the program must not end the show. `uncaughtError` has already reported it.
    process.on("uncaughtException", (error) => console.error(error));
  }
}

async function predecessorEnded(): Promise<void> {
  const predecessor = Number(process.env[PREDECESSOR]);
  delete process.env[PREDECESSOR];
  const deadline = Date.now() + PREDECESSOR_TIMEOUT_MS;
  while (predecessor > 0 && isRunning(predecessor) && Date.now() < deadline) {
    await new Promise((resolve) => setTimeout(resolve, 20));
  }
}
