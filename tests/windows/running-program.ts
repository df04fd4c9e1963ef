import { type ChildProcess, spawn } from "node:child_process";
import { mkdtemp, readFile, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import { type Browser, chromium, type Page } from "playwright-core";
import { processTree } from "../../tools/bench/resident-memory";
import { programFolder } from "../../tools/build-program";
import { PROGRAM_ENVIRONMENT } from "../../tools/program-environment";

export type PageKind = "controller" | "projection";

/**
 * If the connection still doesn't list a page after this time, it missed the page while it was being opened, so a new
 * connection is made.
 */
const SECOND_LOOK_MS = 5000;

/** The tests find buttons by their English texts, whatever the language of this computer. */
const ENGLISH = { LC_ALL: "C.UTF-8", LANGUAGE: "" };

/** The built program, running on the desktop of the test. */
export class RunningProgram {
  /** Everything that the program has printed. */
  output = "";
  readonly #process: ChildProcess;
  readonly #ended: Promise<number | null>;
  #browser: Browser | null = null;
  /** Earlier connections. They stay open because the test may still use their pages. */
  readonly #earlierConnections: Browser[] = [];

  private constructor(
    readonly userDataFolder: string,
    [program = "", ...parameters]: readonly string[],
    environment: Readonly<Record<string, string>>,
    startFolder: string,
  ) {
    this.#process = spawn(program, parameters, {
      cwd: startFolder,
      stdio: ["ignore", "pipe", "pipe"],
      env: {
        ...process.env,
        ...PROGRAM_ENVIRONMENT,
        ...ENGLISH,
        LANTERNQUILL_DEBUGGING_PORT: "0",
        ...environment,
      },
    });
    for (const stream of [this.#process.stdout, this.#process.stderr]) {
      stream?.on("data", (data: Buffer) => {
        this.output += data.toString();
      });
    }
    this.#ended = new Promise((resolve) => this.#process.once("exit", resolve));
  }

  static async start({
    userDataFolder,
    folder = programFolder(),
    mainScript = "index",
    switches = [],
    environment = {},
    command,
    startFolder = ".",
  }: {
    readonly userDataFolder?: string;
    /** Program folder, if it isn't the one built for the window tests. */
    readonly folder?: string;
    /** Name of the main script in the folder "main". */
    readonly mainScript?: string;
    readonly switches?: readonly string[];
    readonly environment?: Readonly<Record<string, string>>;
    /** Complete command that replaces the four options above. */
    readonly command?: readonly string[];
    readonly startFolder?: string;
  } = {}): Promise<RunningProgram> {
    const userData = userDataFolder ?? (await mkdtemp(path.join(tmpdir(), "running-program-")));
    const script = path.resolve(folder, "main", `${mainScript}.mjs`);
    const usual = [process.execPath, script, `--user-data-dir=${userData}`, ...switches];
    return new RunningProgram(userData, command ?? usual, environment, startFolder);
  }

  get processId(): number {
    return this.#process.pid ?? 0;
  }

  /** Waits for a page of this kind that isn't one of the `known` ones. */
  async page(kind: PageKind, known: readonly (Page | null)[] = []): Promise<Page> {
    const knownIds = await Promise.all(known.map((page) => page && targetIdOf(page).catch(() => null)));
    let secondLookAt = performance.now() + SECOND_LOOK_MS;
    return eventually(`the ${kind} page`, async () => {
      const pages = (await this.#connect()).contexts().flatMap((context) => context.pages());
      for (const page of pages.filter((each) => each.url().endsWith(`/${kind}/index.html`))) {
        if (!knownIds.includes(await targetIdOf(page))) return page;
      }
      if (performance.now() > secondLookAt && this.#browser) {
        secondLookAt = Number.POSITIVE_INFINITY;
        this.#earlierConnections.push(this.#browser);
        this.#browser = null;
      }
      throw new Error(
        `There are ${pages.map((page) => page.url()).join(", ") || "no pages"}.\n${this.output.slice(-2000)}`,
      );
    });
  }

  /** Waits for the program to end, and returns its exit status. */
  ended(): Promise<number | null> {
    return this.#ended;
  }

  async kill(signal: NodeJS.Signals = "SIGKILL"): Promise<void> {
    for (const connection of [this.#browser, ...this.#earlierConnections.splice(0)]) {
      await connection?.close().catch(() => undefined);
    }
    this.#browser = null;
    this.#process.kill(signal);
    await this.#ended;
  }

  async remove(): Promise<void> {
    const hasEnded = this.#process.exitCode !== null || this.#process.signalCode !== null;
    const processes = hasEnded ? [] : processTree(this.processId);
    await this.kill();
    // Otherwise the engine would continue writing to the folder for a moment.
    for (const id of processes) {
      try {
        process.kill(id, "SIGKILL");
      } catch {
        // The process has already ended.
      }
    }
    await rm(this.userDataFolder, { recursive: true, force: true, maxRetries: 10, retryDelay: 100 });
  }

  async #connect(): Promise<Browser> {
    if (this.#browser?.isConnected()) return this.#browser;
    const portFile = path.join(this.userDataFolder, "engine", "DevToolsActivePort");
    const [port] = (await readFile(portFile, "utf8")).split("\n");
    if (!port) throw new Error("The engine's port is still being written.");
    // An engine that is starting or ending may accept the connection and never answer. The next attempt works.
    this.#browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`, { timeout: 5000 });
    return this.#browser;
  }
}

const targetIds = new WeakMap<Page, string>();

/** The engine's id of a page. Each connection has its own object for the same page. */
async function targetIdOf(page: Page): Promise<string> {
  const known = targetIds.get(page);
  if (known) return known;
  const session = await page.context().newCDPSession(page);
  const { targetInfo } = await session.send("Target.getTargetInfo");
  await session.detach();
  targetIds.set(page, targetInfo.targetId);
  return targetInfo.targetId;
}

/** Calls `look` repeatedly for up to 20 s, until it returns a value. */
export async function eventually<Value>(what: string, look: () => Promise<Value | null>): Promise<Value> {
  let failure: unknown = null;
  for (const deadline = Date.now() + 20_000; Date.now() < deadline; ) {
    try {
      const value = await look();
      if (value !== null) return value;
    } catch (error) {
      failure = error;
    }
    await new Promise((resolve) => setTimeout(resolve, 50));
  }
  throw new Error(`There was no sign of ${what} within 20 s.`, { cause: failure });
}
