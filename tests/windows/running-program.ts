import { type ChildProcess, spawn } from "node:child_process";
import { mkdtemp, readFile, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import { type Browser, chromium, type Page } from "playwright-core";
import { processTree } from "../../tools/bench/resident-memory";
import { programFolder } from "../../tools/build-program";

export type PageKind = "controller" | "projection";

/** A page that the test's connection has not seen by then was lost while it was being opened. */
const SECOND_LOOK_MS = 5000;

/** The built program as users run it, on the test's own desktop. */
export class RunningProgram {
  /** Everything that it printed. */
  output = "";
  readonly #process: ChildProcess;
  readonly #ended: Promise<number | null>;
  #browser: Browser | null = null;
  /** With pages that the test still holds. */
  readonly #earlierConnections: Browser[] = [];

  private constructor(
    readonly userDataFolder: string,
    [program = "", ...parameters]: readonly string[],
    environment: Readonly<Record<string, string>>,
  ) {
    this.#process = spawn(program, parameters, {
      stdio: ["ignore", "pipe", "pipe"],
      env: { ...process.env, LANTERNQUILL_DEBUGGING_PORT: "0", ...environment },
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
  }: {
    readonly userDataFolder?: string;
    /** Of the program, when it is not the one that the tests have built. */
    readonly folder?: string;
    /** Its name in the program's folder "main". */
    readonly mainScript?: string;
    readonly switches?: readonly string[];
    readonly environment?: Readonly<Record<string, string>>;
    /** Starts the program in a way of its own, in place of the four above. */
    readonly command?: readonly string[];
  } = {}): Promise<RunningProgram> {
    const userData = userDataFolder ?? (await mkdtemp(path.join(tmpdir(), "running-program-")));
    const script = `${folder}/main/${mainScript}.mjs`;
    const usual = [process.execPath, script, `--user-data-dir=${userData}`, ...switches];
    return new RunningProgram(userData, command ?? usual, environment);
  }

  get processId(): number {
    return this.#process.pid ?? 0;
  }

  /** The first page of the kind, or the one that `matches` picks, as soon as it is there. */
  async page(kind: PageKind, matches: (page: Page) => boolean = () => true): Promise<Page> {
    let secondLookAt = performance.now() + SECOND_LOOK_MS;
    return eventually(`the ${kind} page`, async () => {
      const pages = (await this.#connect()).contexts().flatMap((context) => context.pages());
      const found = pages.find((page) => page.url().endsWith(`/${kind}/index.html`) && matches(page));
      if (found) return found;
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

  /** The status with which the program ends by itself. */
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
    // Left alone, the engine ends a moment later, and writes into the folder until then.
    for (const id of processes) {
      try {
        process.kill(id, "SIGKILL");
      } catch {
        // It has ended.
      }
    }
    await rm(this.userDataFolder, { recursive: true, force: true, maxRetries: 10, retryDelay: 100 });
  }

  async #connect(): Promise<Browser> {
    if (this.#browser?.isConnected()) return this.#browser;
    const portFile = path.join(this.userDataFolder, "engine", "DevToolsActivePort");
    const [port] = (await readFile(portFile, "utf8")).split("\n");
    if (!port) throw new Error("The engine's port is still being written.");
    // An engine that is starting or ending may take the call and never answer. The next call finds it awake.
    this.#browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`, { timeout: 5000 });
    return this.#browser;
  }
}

/** The first value that is there, asked for again and again for 20 s. */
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
