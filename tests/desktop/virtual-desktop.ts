import { type ChildProcess, execFile, spawn } from "node:child_process";
import { randomInt } from "node:crypto";
import { chmod, mkdir, mkdtemp, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import { promisify } from "node:util";

const run = promisify(execFile);

export const KEYRING_PASSWORD = "virtual desktop";

/** A separate desktop with a display server, a window manager, a message bus and an unlocked keyring. */
export interface VirtualDesktop {
  /** Environment variables for programs that should run on this desktop. */
  readonly environment: Readonly<Record<string, string>>;
  /** Displays are numbered from 0 and arranged side by side. Display 0 is the primary one. */
  plugIn(display: number): Promise<void>;
  unplug(display: number): Promise<void>;
  close(): Promise<void>;
}

/** Folder in which programs look for the socket of a display server. */
const SOCKET_FOLDER = "/tmp/.X11-unix";

export const DISPLAY_SIZE = { width: 1920, height: 1080 } as const;

const serverSettings = `
Section "Device"
  Identifier "card"
  Driver "dummy"
  VideoRam 256000
EndSection
Section "Monitor"
  Identifier "monitor"
  HorizSync 5-1000
  VertRefresh 5-200
EndSection
Section "Screen"
  Identifier "screen"
  Device "card"
  Monitor "monitor"
  DefaultDepth 24
  SubSection "Display"
    Depth 24
    Modes "${DISPLAY_SIZE.width}x${DISPLAY_SIZE.height}"
  EndSubSection
EndSection
Section "ServerFlags"
  Option "AutoAddDevices" "false"
  Option "DontVTSwitch" "true"
EndSection
`;

/** Section of the server's configuration. The test driver receives the touches through a socket. */
const touchScreenSettings = (socketPath: string) => `
Section "InputDevice"
  Identifier "touch screen"
  Driver "inputtest"
  Option "DeviceType" "Touch"
  Option "TouchCount" "10"
  Option "SocketPath" "${socketPath}"
EndSection
Section "ServerLayout"
  Identifier "layout"
  Screen "screen"
  InputDevice "touch screen" "SendCoreEvents"
EndSection
`;

export async function startVirtualDesktop({
  displays = 3,
  windowManager = "openbox",
  /** False simulates a computer that has always logged in automatically and has no keyring. */
  hasKeyring = true,
  /** Socket path of the touch screen, or "" for a desktop without one. */
  touchSocket = "",
  /** Keeps the keyring and other data of the desktop's programs. By default, all this is deleted with the desktop. */
  dataFolder = "",
} = {}): Promise<VirtualDesktop> {
  const folder = await mkdtemp(path.join(tmpdir(), "virtual-desktop-"));
  const processes: ChildProcess[] = [];
  const close = async () => {
    for (const child of processes.reverse()) await endProcess(child);
    await rm(folder, { recursive: true, force: true, maxRetries: 5 });
  };
  try {
    const settings = serverSettings + (touchSocket && touchScreenSettings(touchSocket));
    await writeFile(path.join(folder, "xorg.conf"), settings);
    await createSocketFolder();
    // A random number, because a program that outlives its desktop would otherwise connect to the next desktop with the
    // same number.
    const number = `:${randomInt(100, 50_000)}`;
    const files = ["-config", path.join(folder, "xorg.conf"), "-logfile", path.join(folder, "xorg.log")];
    const switches = ["-displayfd", "3", "-noreset", "-nolisten", "tcp", "-novtswitch", "-sharevts"];
    const server = spawn("Xorg", [number, ...switches, ...files], {
      stdio: ["ignore", "ignore", "ignore", "pipe"],
    });
    processes.push(server);
    const DISPLAY = `:${await firstLine(server, 3)}`;

    // Without a layout, the server numbers its keys differently from real computers: "Left" would arrive as "Convert".
    const onServer = { env: { ...process.env, DISPLAY } };
    await run("setxkbmap", ["-rules", "evdev", "-model", "pc105", "-layout", "us"], onServer);
    // The first simulated key makes window managers register their shortcuts again, and they may miss one meanwhile. So
    // press a harmless key before they start.
    await run("xdotool", ["key", "shift"], onServer);

    const own = {
      DISPLAY,
      // Protects the keyring of the user who runs the tests.
      XDG_DATA_HOME: dataFolder || path.join(folder, "data"),
      XDG_RUNTIME_DIR: folder,
      XDG_SESSION_TYPE: "x11",
      ...((await canUseSandbox()) ? {} : { LANTERNQUILL_CHROMIUM: await engineWithoutSandbox(folder) }),
    };
    await disableOtherKeyrings(own.XDG_DATA_HOME);
    const bus = spawn("dbus-daemon", ["--session", "--nofork", "--nopidfile", "--print-address=3"], {
      stdio: ["ignore", "ignore", "ignore", "pipe"],
      env: { ...process.env, ...own },
    });
    processes.push(bus);
    const environment = { ...own, DBUS_SESSION_BUS_ADDRESS: await firstLine(bus, 3) };
    const env = { ...process.env, ...environment };

    const plugIn = async (display: number) => {
      const [output, mode] = [`DUMMY${display}`, `${DISPLAY_SIZE.width}x${DISPLAY_SIZE.height}`];
      if (display > 0) await run("xrandr", ["--addmode", output, mode], { env });
      const position = `${display * DISPLAY_SIZE.width}x0`;
      await run("xrandr", ["--output", output, "--mode", mode, "--pos", position], { env });
      // The server reports the display as disconnected until it is queried, and Xfwm4 would ignore it.
      await run("xrandr", ["--query"], { env });
    };
    for (let display = 1; display < displays; display += 1) await plugIn(display);

    const [command = "", ...parameters] = windowManager.split(" ");
    processes.push(spawn(command, parameters, { env, stdio: "ignore" }));
    const unlock = hasKeyring ? ["--unlock"] : [];
    const keyring = spawn("gnome-keyring-daemon", ["--foreground", ...unlock, "--components=secrets"], {
      env,
      stdio: ["pipe", "ignore", "ignore"],
    });
    processes.push(keyring);
    keyring.stdin?.end(KEYRING_PASSWORD);
    await Promise.all([ownsName(env, "org.freedesktop.secrets"), hasWindowManager(env)]);

    return {
      environment,
      plugIn,
      unplug: async (display) => {
        await run("xrandr", ["--output", `DUMMY${display}`, "--off"], { env });
      },
      close,
    };
  } catch (error) {
    await close();
    throw error;
  }
}

/**
 * Creates the folder for the sockets of the display servers, which fresh containers lack. A server only creates it for
 * the root user, and may fail if several start at once. It would run without the folder, but programs couldn't connect.
 */
export async function createSocketFolder(): Promise<void> {
  const isNew = (await mkdir(SOCKET_FOLDER, { recursive: true })) !== undefined;
  if (isNew) await chmod(SOCKET_FOLDER, 0o1777);
}

/** Containers usually forbid the user namespaces that the engine's sandbox needs. */
function canUseSandbox(): Promise<boolean> {
  return run("unshare", ["--user", "true"]).then(
    () => true,
    () => false,
  );
}

/** Writes a script that starts the engine as the program does for the root user. Returns its path. */
async function engineWithoutSandbox(folder: string): Promise<string> {
  const file = path.join(folder, "chromium");
  await writeFile(file, '#!/bin/sh\nexec chromium --no-sandbox --test-type "$@"\n', { mode: 0o755 });
  return file;
}

/**
 * Prevents the message bus from starting a keyring. It would start KDE's beside the desktop's own, or replace
 * that one while the desktop is closing, and leave the new process running.
 */
async function disableOtherKeyrings(dataFolder: string): Promise<void> {
  const services = path.join(dataFolder, "dbus-1", "services");
  await mkdir(services, { recursive: true });
  for (const name of ["org.freedesktop.secrets", "org.gnome.keyring", "org.kde.kwalletd5"]) {
    const service = `[D-BUS Service]\nName=${name}\nExec=/bin/false\n`;
    await writeFile(path.join(services, `${name}.service`), service);
  }
}

/** Resolves to the first line that the process writes to this descriptor. */
export function firstLine(child: ChildProcess, descriptor: number): Promise<string> {
  return new Promise((resolve, reject) => {
    let text = "";
    child.once("error", reject);
    child.once("exit", (status) => reject(new Error(`${child.spawnfile} ended with status ${status}.`)));
    child.stdio[descriptor]?.on("data", (data: Buffer) => {
      text += data.toString();
      if (text.includes("\n")) resolve(text.trim());
    });
  });
}

export function endProcess(child: ChildProcess): Promise<void> {
  return new Promise((resolve) => {
    if (child.exitCode !== null || child.signalCode !== null || child.pid === undefined) return resolve();
    const killTimer = setTimeout(() => child.kill("SIGKILL"), 2000);
    child.once("exit", () => {
      clearTimeout(killTimer);
      resolve();
    });
    child.kill("SIGTERM");
  });
}

async function ownsName(env: NodeJS.ProcessEnv, name: string): Promise<void> {
  await eventually(`the service ${name}`, async () => {
    const call = ["--session", "--print-reply", "--dest=org.freedesktop.DBus", "/org/freedesktop/DBus"];
    const { stdout } = await run(
      "dbus-send",
      [...call, "org.freedesktop.DBus.NameHasOwner", `string:${name}`],
      { env },
    );
    return stdout.includes("boolean true");
  });
}

async function hasWindowManager(env: NodeJS.ProcessEnv): Promise<void> {
  await eventually("the window manager", async () => {
    const { stdout } = await run("xprop", ["-root", "_NET_SUPPORTING_WM_CHECK"], { env });
    return stdout.includes("window id");
  });
}

export async function eventually(what: string, isThere: () => Promise<boolean>): Promise<void> {
  for (let attempt = 0; attempt < 200; attempt += 1) {
    if (await isThere().catch(() => false)) return;
    await new Promise((resolve) => setTimeout(resolve, 25));
  }
  throw new Error(`The virtual desktop did not bring up ${what} within 5 s.`);
}
