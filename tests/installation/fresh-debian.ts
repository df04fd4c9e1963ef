import { type ChildProcess, spawn } from "node:child_process";
import { once } from "node:events";
import { cp, mkdir, readdir, readlink, rm, writeFile } from "node:fs/promises";
import path from "node:path";
import { runProgram } from "../../src/shell/outside-programs";

export const USER = "theatre";

const PATH = "/usr/local/bin:/usr/sbin:/usr/bin:/sbin:/bin";

/**
 * Makes the folder the root directory for all processes started there. With `chroot`, the engine's sandbox wouldn't
 * work.
 */
const moveIn = `
  set -e
  mount --bind "$1" "$1"
  mount -t proc proc "$1/proc"
  mount --rbind /dev "$1/dev"
  mkdir -p "$1/tmp/.X11-unix" "$1/old"
  mount --bind /tmp/.X11-unix "$1/tmp/.X11-unix"
  cd "$1"
  pivot_root . old
  umount -l /old
  echo ready
  exec sleep infinity
`;

/** Unlocks the keyring with the user's password, as logging in to a desktop does. */
const session = `#!/bin/sh
printf password | gnome-keyring-daemon --unlock --components=secrets > /dev/null
exec "$@"
`;

/** Debian 12 and 13. */
export const DEBIAN_RELEASES = ["bookworm", "trixie"] as const;
type DebianRelease = (typeof DEBIAN_RELEASES)[number];

/** A fresh Debian computer, simulated in a folder. It shows its windows on the display of the test. */
export class FreshDebian {
  /** Process that keeps the computer's namespace open. */
  readonly #holder: ChildProcess;

  private constructor(
    /** Root folder of the computer. */
    readonly folder: string,
    holder: ChildProcess,
  ) {
    this.#holder = holder;
  }

  static async create(folder: string, release: DebianRelease): Promise<FreshDebian> {
    await rm(folder, { recursive: true, force: true });
    await mkdir(path.dirname(folder), { recursive: true });
    await runToEnd(["debootstrap", "--variant=minbase", release, folder, "http://deb.debian.org/debian"]);
    await cp("/etc/resolv.conf", path.join(folder, "etc/resolv.conf"));
    // Prevents packages from starting system services.
    await writeFile(path.join(folder, "usr/sbin/policy-rc.d"), "#!/bin/sh\nexit 101\n", { mode: 0o755 });
    await writeFile(path.join(folder, "usr/local/bin/session"), session, { mode: 0o755 });
    const holder = spawn("unshare", ["--mount", "sh", "-c", moveIn, "sh", path.resolve(folder)], {
      stdio: ["ignore", "pipe", "inherit"],
    });
    const [word] = await Promise.race([once(holder.stdout, "data"), once(holder, "exit")]);
    if (String(word) !== "ready\n") throw new Error("Nobody could move into the fresh Debian.");
    const debian = new FreshDebian(folder, holder);
    await debian.run(["useradd", "--create-home", USER]);
    await debian.run(["apt-get", "update"]);
    return debian;
  }

  /** Runs a command as root and returns its output. Rejects if the command fails. */
  async run(command: readonly string[]): Promise<string> {
    return runToEnd(this.inside(command));
  }

  /** Installs a package with only its required dependencies. */
  async install(debianPackage: string): Promise<void> {
    const name = path.basename(debianPackage);
    await cp(debianPackage, path.join(this.folder, name));
    await this.run(["apt-get", "install", "--yes", "--no-install-recommends", `/${name}`]);
  }

  /** Runs a command as an ordinary user in a desktop session. */
  async runInSession(
    command: readonly string[],
    environment?: Readonly<Record<string, string>>,
  ): Promise<string> {
    return runToEnd(this.inSession(command, environment));
  }

  /** Returns the command that runs the given one as root. */
  inside(command: readonly string[]): readonly string[] {
    const enter = ["nsenter", "--target", String(this.#holder.pid), "--mount", "--"];
    return [...enter, "env", "-i", `PATH=${PATH}`, "DEBIAN_FRONTEND=noninteractive", ...command];
  }

  /** Returns the command that runs the given one in a desktop session. */
  inSession(
    command: readonly string[],
    environment: Readonly<Record<string, string>> = {},
  ): readonly string[] {
    const variables = Object.entries({ HOME: `/home/${USER}`, DISPLAY: process.env.DISPLAY, ...environment });
    return this.inside([
      ...["runuser", "--user", USER, "--", "env", "--chdir", `/home/${USER}`],
      ...variables.map(([name, value]) => `${name}=${value}`),
      ...["dbus-run-session", "--", "session", ...command],
    ]);
  }

  /** Kills all processes that still run on the computer. */
  async close(): Promise<void> {
    const own = await readlink(`/proc/${this.#holder.pid}/ns/mnt`);
    for (const id of (await readdir("/proc")).filter((name) => /^\d+$/.test(name))) {
      const world = await readlink(`/proc/${id}/ns/mnt`).catch(() => null);
      if (world === own) process.kill(Number(id), "SIGKILL");
    }
    await rm(this.folder, { recursive: true, force: true, maxRetries: 10 });
  }
}

async function runToEnd(command: readonly string[]): Promise<string> {
  const [program = "", ...parameters] = command;
  const { status, output, errors } = await runProgram(program, parameters);
  if (status !== 0) throw new Error(`${command.join(" ")} ended with status ${status}:\n${output}${errors}`);
  return output;
}
