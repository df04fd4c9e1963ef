import { readdirSync, readFileSync, readlinkSync, realpathSync } from "node:fs";

/** The process that holds the lock on a file. */
export class LockOwner {
  readonly #processId: number | null;

  constructor(lockPath: string) {
    const file = realpathSync(lockPath);
    const processes = readdirSync("/proc").map(Number).filter(Boolean);
    this.#processId = processes.find((id) => holdsLock(id, file)) ?? null;
  }

  /** False if the process belongs to another user, or has just ended. */
  get isOurs(): boolean {
    return this.#processId !== null;
  }

  /** A process that was stopped by a signal or its terminal neither answers nor ends. */
  continueIfStopped(): void {
    if (this.#processId !== null && isStopped(this.#processId)) this.#send("SIGCONT");
  }

  kill(): void {
    this.#send("SIGKILL");
  }

  #send(signal: NodeJS.Signals): void {
    try {
      if (this.#processId !== null) process.kill(this.#processId, signal);
    } catch {
      // The process has just ended.
    }
  }
}

/** Looks for the open file, because a stored process id may have been reused by another program. */
function holdsLock(processId: number, file: string): boolean {
  try {
    return readdirSync(`/proc/${processId}/fd`).some((descriptor) => {
      if (readlinkSync(`/proc/${processId}/fd/${descriptor}`) !== file) return false;
      return readFileSync(`/proc/${processId}/fdinfo/${descriptor}`, "utf8").includes("FLOCK");
    });
  } catch {
    // The process has ended or belongs to another user.
    return false;
  }
}

function isStopped(processId: number): boolean {
  try {
    return /^State:\s+T/m.test(readFileSync(`/proc/${processId}/status`, "utf8"));
  } catch {
    return false;
  }
}
