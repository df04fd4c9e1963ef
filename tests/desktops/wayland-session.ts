import { type ChildProcess, execFile, spawn } from "node:child_process";
import { mkdtemp, readdir, readFile, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import { promisify } from "node:util";
import { endProcess, eventually, firstLine } from "../desktop/virtual-desktop";

const run = promisify(execFile);
const SOCKET = "wayland-test";

interface Compositor {
  readonly command: string;
  readonly parameters: readonly string[];
  readonly environment?: Readonly<Record<string, string>>;
}

/** Environment for a Wayland desktop, separate from the computer's own session and its user's settings. */
export class WaylandSession {
  #environment: NodeJS.ProcessEnv = {};
  readonly #processes: ChildProcess[] = [];
  #compositorId = 0;

  private constructor(readonly folder: string) {}

  /** `start` receives the name of the socket that the desktop should open. */
  static async open(start: (socket: string, folder: string) => Compositor): Promise<WaylandSession> {
    const session = new WaylandSession(await mkdtemp(path.join(tmpdir(), "wayland-")));
    try {
      await session.#start(start(SOCKET, session.folder));
      return session;
    } catch (error) {
      await session.close();
      throw error;
    }
  }

  get environment(): Readonly<Record<string, string>> {
    return this.#environment as Record<string, string>;
  }

  /** Process id of the desktop. */
  get compositorId(): number {
    return this.#compositorId;
  }

  /** Calls a D-Bus service of the desktop. */
  async call(
    [service, object, method]: readonly [service: string, object: string, method: string],
    ...values: readonly string[]
  ): Promise<string> {
    const call = ["call", "--session", "--dest", service, "--object-path", object, "--method", method];
    const { stdout } = await run("gdbus", [...call, ...values], { env: this.#environment });
    return stdout;
  }

  async close(): Promise<void> {
    for (const child of this.#processes.reverse()) await endProcess(child);
    await rm(this.folder, { recursive: true, force: true, maxRetries: 10, retryDelay: 100 });
  }

  async #start({ command, parameters, environment }: Compositor): Promise<void> {
    const { folder } = this;
    const { DISPLAY: _, WAYLAND_DISPLAY: __, XAUTHORITY: ___, ...inherited } = process.env;
    this.#environment = {
      ...inherited,
      HOME: folder,
      XDG_RUNTIME_DIR: folder,
      XDG_SESSION_TYPE: "wayland",
      XDG_DATA_HOME: `${folder}/data`,
      XDG_CONFIG_HOME: `${folder}/config`,
      XDG_CACHE_HOME: `${folder}/cache`,
      ...environment,
    };
    const system = await this.#startBus();
    const own = { DBUS_SYSTEM_BUS_ADDRESS: system, DBUS_SESSION_BUS_ADDRESS: await this.#startBus() };
    this.#environment = { ...this.#environment, ...own };
    const compositor = spawn(command, parameters, { stdio: "ignore", env: this.#environment });
    this.#processes.push(compositor);
    this.#compositorId = compositor.pid ?? 0;
    await eventually("the X server for older programs", async () => {
      const server = await findXServer(this.#compositorId);
      this.#environment = { ...this.#environment, ...server, WAYLAND_DISPLAY: SOCKET };
      return true;
    });
  }

  #startBus(): Promise<string> {
    const bus = spawn("dbus-daemon", ["--session", "--nofork", "--nopidfile", "--print-address=3"], {
      stdio: ["ignore", "ignore", "ignore", "pipe"],
      env: this.#environment,
    });
    this.#processes.push(bus);
    return firstLine(bus, 3);
  }
}

/** Finds the display number and authority file of the X server, which desktops only pass to their own programs. */
async function findXServer(compositor: number): Promise<{ DISPLAY: string; XAUTHORITY: string }> {
  for (const entry of await readdir("/proc")) {
    const commandLine = await readFile(`/proc/${entry}/cmdline`, "utf8").catch(() => "");
    const status = await readFile(`/proc/${entry}/stat`, "utf8").catch(() => "");
    const [program = "", display = "", ...parameters] = commandLine.split("\0");
    const [, , parent] = status.slice(status.lastIndexOf(")")).split(" ");
    if (!program.endsWith("Xwayland") || Number(parent) !== compositor) continue;
    const key = parameters.indexOf("-auth");
    return { DISPLAY: display, XAUTHORITY: key === -1 ? "" : (parameters[key + 1] ?? "") };
  }
  throw new Error("There is no X server yet.");
}
