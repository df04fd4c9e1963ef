import { type ChildProcess, execFile, spawn } from "node:child_process";
import { mkdtemp, readdir, readFile, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import { promisify } from "node:util";
import { DISPLAY_SIZE, endProcess, eventually, firstLine } from "../desktop/virtual-desktop";
import type { TestedDesktop } from "./audience-road";

const run = promisify(execFile);

/** GNOME's shell as most people have it, on Wayland, with displays that exist in memory only. */
export async function startGnomeDesktop({ displays = 2 } = {}): Promise<TestedDesktop> {
  const folder = await mkdtemp(path.join(tmpdir(), "gnome-desktop-"));
  const processes: ChildProcess[] = [];
  const close = async () => {
    for (const child of processes.reverse()) await endProcess(child);
    await rm(folder, { recursive: true, force: true, maxRetries: 10, retryDelay: 100 });
  };
  try {
    const { DISPLAY: _, WAYLAND_DISPLAY: __, ...inherited } = process.env;
    const own = {
      ...{ HOME: folder, XDG_RUNTIME_DIR: folder, XDG_SESSION_TYPE: "wayland" },
      ...{
        XDG_DATA_HOME: `${folder}/data`,
        XDG_CONFIG_HOME: `${folder}/config`,
        XDG_CACHE_HOME: `${folder}/cache`,
      },
    };
    const startBus = async () => {
      const bus = spawn("dbus-daemon", ["--session", "--nofork", "--nopidfile", "--print-address=3"], {
        stdio: ["ignore", "ignore", "ignore", "pipe"],
        env: { ...inherited, ...own },
      });
      processes.push(bus);
      return firstLine(bus, 3);
    };
    const buses = {
      DBUS_SYSTEM_BUS_ADDRESS: await startBus(),
      DBUS_SESSION_BUS_ADDRESS: await startBus(),
    };
    const env = { ...inherited, ...own, ...buses };
    const monitors = Array.from({ length: displays }, () => [
      "--virtual-monitor",
      `${DISPLAY_SIZE.width}x${DISPLAY_SIZE.height}`,
    ]);
    const shell = spawn(
      "gnome-shell",
      ["--wayland", "--headless", "--unsafe-mode", "--wayland-display", "wayland-test", ...monitors.flat()],
      { stdio: "ignore", env },
    );
    processes.push(shell);

    const evaluate = async (script: string): Promise<unknown> => {
      const shellObject = ["--dest", "org.gnome.Shell", "--object-path", "/org/gnome/Shell"];
      const call = ["call", "--session", ...shellObject, "--method", "org.gnome.Shell.Eval", script];
      const { stdout } = await run("gdbus", call, { env });
      const [, isDone, result = ""] = /^\((true|false), ['"](.*)['"]\)\s*$/s.exec(stdout) ?? [];
      if (isDone !== "true") throw new Error(`GNOME's shell could not run "${script}": ${stdout}`);
      return result === "" ? undefined : JSON.parse(result);
    };
    await eventually(
      "GNOME's shell",
      async () => (await evaluate("Main.layoutManager._startingUp")) === false,
    );
    await evaluate("Main.overview.hide(); 0");

    let DISPLAY = "";
    let XAUTHORITY = "";
    await eventually("the X server for older programs", async () => {
      const [display, authority] = await serverOf(shell.pid ?? 0);
      DISPLAY = display;
      XAUTHORITY = authority;
      return true;
    });
    return {
      environment: { ...own, ...buses, DISPLAY, XAUTHORITY, WAYLAND_DISPLAY: "wayland-test" },
      useDisplays: async (count) => {
        const config = ["org.gnome.Mutter.DisplayConfig", "/org/gnome/Mutter/DisplayConfig"] as const;
        const ask = (method: string, ...values: readonly string[]) => {
          const call = ["call", "--session", "--dest", config[0], "--object-path", config[1]];
          return run("gdbus", [...call, "--method", `${config[0]}.${method}`, ...values], { env });
        };
        const { stdout } = await ask("GetCurrentState");
        const [, serial = ""] = /^\(uint32 (\d+)/.exec(stdout) ?? [];
        const monitors = [...stdout.matchAll(/\(\('([^']+)'(?:, '[^']*'){3}\), \[\('([^']+)'/g)];
        const places = monitors.slice(0, count).map(([, output, mode], index) => {
          const [x, isPrimary] = [index * DISPLAY_SIZE.width, index === 0];
          return `(${x}, 0, 1.0, uint32 0, ${isPrimary}, [('${output}', '${mode}', @a{sv} {})])`;
        });
        await ask("ApplyMonitorsConfig", serial, "1", `[${places.join(", ")}]`, "{}");
      },
      colorAt: async (x, y) => {
        await evaluate(`global.seenColor = null;
          const camera = new imports.gi.Shell.Screenshot();
          camera.pick_color(${x}, ${y}, (_, result) => {
            const [, { red, green, blue }] = camera.pick_color_finish(result);
            global.seenColor = [red, green, blue];
          }); 0`);
        let color: unknown = null;
        await eventually("a color", async () => {
          color = await evaluate("global.seenColor");
          return color !== null;
        });
        return `#${Buffer.from(color as number[]).toString("hex")}`;
      },
      close,
    };
  } catch (error) {
    await close();
    throw error;
  }
}

/** GNOME's shell tells nobody else the number and the key of the X server that it starts. */
async function serverOf(shellProcess: number): Promise<readonly [display: string, authority: string]> {
  for (const entry of await readdir("/proc")) {
    const commandLine = await readFile(`/proc/${entry}/cmdline`, "utf8").catch(() => "");
    const status = await readFile(`/proc/${entry}/stat`, "utf8").catch(() => "");
    const [program = "", display = "", ...parameters] = commandLine.split("\0");
    if (!program.endsWith("Xwayland") || !status.includes(`) S ${shellProcess} `)) continue;
    return [display, parameters[parameters.indexOf("-auth") + 1] ?? ""];
  }
  throw new Error("There is no X server yet.");
}
