import { type ChildProcess, spawn } from "node:child_process";
import { mkdir, rm } from "node:fs/promises";
import { constants } from "node:os";
import path from "node:path";
import type { Readable, Writable } from "node:stream";
import type { ProcessEnd } from "../contract";
import { NoticeBoard } from "../notice-board";
import type { Backstage } from "../x11/backstage";
import { type ChromiumSettings, chromiumArguments, findChromium } from "./chromium-program";
import { DevToolsConnection, type DevToolsSession } from "./devtools-connection";
import { Servant } from "./servant";

const START_TIMEOUT_MS = 20_000;
const OPEN_TIMEOUT_MS = 10_000;
const CLOSE_TIMEOUT_MS = 2_000;
/** After repeated deaths within this time the pauses before the next start grow. */
const DEATHS_REMEMBERED_MS = 30_000;
const LONGEST_PAUSE_MS = 5_000;
/** Who has died as often, without having come up once, will not come up. */
const VAIN_STARTS = 3;
const LAST_WORDS_LENGTH = 1_000;

/** Stands still until `Runtime.runIfWaitingForDebugger`. */
export interface AttachedPage {
  readonly session: DevToolsSession;
  readonly targetId: string;
}

/** A window of the engine, still backstage. */
export interface EngineWindow extends AttachedPage {
  readonly desktopWindowId: number;
}

interface Run {
  readonly connection: DevToolsConnection;
  readonly servant: Servant;
}

interface BrowserNotices {
  /** The engine's process has died, and every page with it. The next one starts by itself. */
  readonly died: ProcessEnd;
  /** It has never come up, however often it was started. */
  readonly unusable: undefined;
  /** What the servant held for the shell is gone. Another one is on its way. */
  readonly servantLost: undefined;
}

/** The engine's process: one Chromium, driven over a pipe, started again when it dies. */
export class Browser extends NoticeBoard<BrowserNotices> {
  readonly #settings: Omit<ChromiumSettings, "profileFolder">;
  readonly #backstage: Backstage;
  #profileFolder = "";
  #run: Promise<Run> = Promise.reject(new Error("The browser engine has not been started."));
  #child: ChildProcess | null = null;
  #awaitedPage: ((page: AttachedPage) => void) | null = null;
  #opening: Promise<unknown> = Promise.resolve();
  #deaths: readonly number[] = [];
  #hasComeUp = false;
  #isClosing = false;

  constructor(settings: Omit<ChromiumSettings, "profileFolder">, backstage: Backstage) {
    super();
    this.#settings = settings;
    this.#backstage = backstage;
    this.#run.catch(() => undefined);
  }

  /** Throws when no engine is installed. Windows can be opened at once; they wait for the engine. */
  start(profileFolder: string): void {
    findChromium(process.env);
    this.#profileFolder = profileFolder;
    this.#run = this.#start();
    this.#run.catch(() => undefined);
  }

  /** One at a time, so that page and desktop window belong together. */
  openWindow(): Promise<EngineWindow> {
    const opening = this.#opening.then(() => this.#openWindow());
    this.#opening = opening.catch(() => undefined);
    return opening;
  }

  async closeWindow(targetId: string): Promise<void> {
    const { connection } = await this.#run;
    await connection.browser.call("Target.closeTarget", { targetId });
  }

  async servant(): Promise<Servant> {
    return (await this.#run).servant;
  }

  /** Lets the engine write what the pages have stored. */
  async close(): Promise<void> {
    this.#isClosing = true;
    // It is about to start, and now will not.
    if (!this.#child) await this.#run.catch(() => undefined);
    const child = this.#child;
    if (!child || !isRunning(child)) return;
    const ended = new Promise((resolve) => child.once("exit", resolve));
    this.#run.then(({ connection }) => connection.browser.send("Browser.close")).catch(() => undefined);
    const endOrTimeout = () =>
      Promise.race([ended, new Promise((resolve) => setTimeout(resolve, CLOSE_TIMEOUT_MS))]);
    await endOrTimeout();
    this.kill();
    await endOrTimeout();
  }

  /** At once, with all its processes. */
  kill(): void {
    this.#isClosing = true;
    if (this.#child) killWithChildren(this.#child);
  }

  async #start(): Promise<Run> {
    const profileFolder = this.#profileFolder;
    await mkdir(profileFolder, { recursive: true });
    // Left behind by a kill. The application's own lock has made sure that no other engine runs here.
    const locks = ["SingletonLock", "SingletonSocket", "SingletonCookie", "DevToolsActivePort"];
    await Promise.all(locks.map((name) => rm(path.join(profileFolder, name), { force: true })));
    if (this.#isClosing) throw new Error("The program has ended the browser engine.");

    const child = spawn(findChromium(process.env), chromiumArguments({ ...this.#settings, profileFolder }), {
      // Descriptor 2 is read, since a full pipe would block the engine.
      stdio: ["ignore", "ignore", "pipe", "pipe", "pipe"],
      // Ctrl+C in a terminal reaches the main process only.
      detached: true,
    });
    this.#child = child;
    let lastWords = "";
    child.stderr?.setEncoding("utf8").on("data", (text: string) => {
      lastWords = (lastWords + text).slice(-LAST_WORDS_LENGTH);
    });
    const connection = new DevToolsConnection(child.stdio[3] as Writable, child.stdio[4] as Readable);
    const ended = new Promise<never>((_, reject) => {
      const end = (reason: string) => {
        connection.close();
        reject(new Error(reason));
        this.#died(child, lastWords || reason);
      };
      child.once("error", (error) => end(`The browser engine cannot be started: ${error.message}`));
      child.once("exit", () => end("The browser engine has ended."));
    });
    ended.catch(() => undefined);
    if (child.pid !== undefined) this.#backstage.watchProcess(child.pid);

    const pages = new Map<string, DevToolsSession>();
    connection.browser.on("Target.attachedToTarget", ({ sessionId, targetInfo: { targetId } }) => {
      pages.set(targetId, connection.session(sessionId));
      const awaited = this.#awaitedPage;
      this.#awaitedPage = null;
      if (awaited) awaited({ session: connection.session(sessionId), targetId });
      // A page tried to open a window.
      else connection.browser.send("Target.closeTarget", { targetId });
    });
    connection.browser.on("Target.targetCrashed", (event) => {
      pages.get(event.targetId)?.receive("Target.targetCrashed", event);
    });
    connection.browser.on("Target.targetDestroyed", ({ targetId }) => pages.delete(targetId));
    connection.browser.on("Target.detachedFromTarget", (event) => {
      connection.session(event.sessionId).receive("Target.detachedFromTarget", event);
      connection.endSession(event.sessionId);
    });
    const firstPage = Promise.all([this.#nextPage(), this.#backstage.nextWindow()]);
    const prepared = async (): Promise<Run> => {
      await connection.browser.call(
        "Target.setAutoAttach",
        {
          autoAttach: true,
          waitForDebuggerOnStart: true,
          flatten: true,
          // Without it the engine's own hidden pages turn up, too.
          filter: [{ type: "page" }],
        },
        START_TIMEOUT_MS,
      );
      // Else nobody tells how a page's process ended.
      connection.browser.send("Target.setDiscoverTargets", { discover: true, filter: [{ type: "page" }] });
      connection.browser.send("Browser.setDownloadBehavior", { behavior: "deny" });
      // What is not listed is refused, and nothing is.
      connection.browser.send("Browser.grantPermissions", { permissions: [] });
      const [{ session }] = await firstPage;
      session.send("Runtime.runIfWaitingForDebugger");
      this.#hasComeUp = true;
      return { connection, servant: new Servant(session, () => this.tell("servantLost", undefined)) };
    };
    const run = within(START_TIMEOUT_MS, "start", Promise.race([prepared(), ended]));
    // One that neither comes up nor ends would keep the next one from starting.
    run.catch(() => killWithChildren(child));
    return run;
  }

  async #openWindow(): Promise<EngineWindow> {
    const { servant } = await this.#run;
    const [page, desktopWindowId] = await within(
      OPEN_TIMEOUT_MS,
      "open a window",
      Promise.all([this.#nextPage(), this.#backstage.nextWindow(), servant.openWindow()]),
    );
    return { ...page, desktopWindowId };
  }

  #nextPage(): Promise<AttachedPage> {
    return new Promise((resolve) => {
      this.#awaitedPage = resolve;
    });
  }

  #died(child: ChildProcess, lastWords: string): void {
    if (this.#isClosing || child !== this.#child) return;
    const now = Date.now();
    this.#deaths = [...this.#deaths.filter((death) => now - death < DEATHS_REMEMBERED_MS), now];
    const repeated = this.#deaths.length - 1;
    const pauseMs = repeated === 0 ? 0 : Math.min(250 * 2 ** repeated, LONGEST_PAUSE_MS);
    this.#run = new Promise((resolve) => setTimeout(resolve, pauseMs)).then(() => this.#start());
    this.#run.catch(() => undefined);
    const { exitCode, signalCode } = child;
    this.tell("died", {
      reason: signalCode === "SIGKILL" ? "killed" : "crashed",
      exitCode: exitCode ?? (signalCode ? constants.signals[signalCode] : 0),
    });
    this.tell("servantLost", undefined);
    if (!this.#hasComeUp && this.#deaths.length === VAIN_STARTS) {
      console.error(`The browser engine does not come up. ${lastWords}`);
      this.tell("unusable", undefined);
    }
  }
}

function isRunning(child: ChildProcess): boolean {
  return child.pid !== undefined && child.exitCode === null && child.signalCode === null;
}

function killWithChildren(child: ChildProcess): void {
  if (child.pid === undefined || !isRunning(child)) return;
  try {
    process.kill(-child.pid, "SIGKILL");
  } catch {
    // It ended by itself.
  }
}

function within<Result>(limitMs: number, what: string, work: Promise<Result>): Promise<Result> {
  let timer: NodeJS.Timeout | undefined;
  const limit = new Promise<never>((_, reject) => {
    timer = setTimeout(
      () => reject(new Error(`The browser engine did not ${what} within ${limitMs} ms.`)),
      limitMs,
    );
  });
  return Promise.race([work, limit]).finally(() => clearTimeout(timer));
}
