import { spawn } from "node:child_process";
import { closeSync, constants, existsSync, openSync, rmSync } from "node:fs";
import { connect, createServer } from "node:net";
import path from "node:path";
import { setTimeout as sleep } from "node:timers/promises";
import { LockOwner } from "./lock-owner";
import { makePrivateFolder, makeSubstituteFolder } from "./private-folder";

const LOCK_FILE = "instance.lock";
const BELL = "instance.socket";
const ANSWER_TIMEOUT_MS = 2_000;
const RETRY_MS = 100;
/** Longer than a normal quit. A process that neither answers nor ends in this time counts as hanging. */
const HANGING_AFTER_MS = 7_000;
/** Answer of a process that can't come to the front, because it is about to end. */
const ENDING = "ending";

export interface LockCallbacks {
  /** Called in the first process for every further start. Returns false if the first process is about to end. */
  readonly onSecondLaunch: () => boolean;
  /**
   * Called in a further process if the first one hangs. Resolves to true if this one may kill and replace it. The
   * signal is aborted when the first one continues or ends.
   */
  readonly mayReplaceHanging: (signal: AbortSignal) => Promise<boolean>;
}

/**
 * Allows only one process for each user-data folder. The lock is on a file in that folder, and the system releases it
 * even if the process is killed. A process that finds the lock taken connects to a socket, which asks the first process
 * to come to the front. It only replaces a process that is ending or hanging.
 */
export async function lockFolder(folder: string, callbacks: LockCallbacks): Promise<boolean> {
  makePrivateFolder(folder);
  const lockPath = path.join(folder, LOCK_FILE);
  // Both files stay open until the process ends.
  const lock = openLock(lockPath);
  const directory = openSync(folder, constants.O_DIRECTORY);
  const bells = [
    // A socket path is limited to 107 bytes, and the folder's path is often longer.
    () => `/proc/self/fd/${directory}/${BELL}`,
    // Network disks can't hold a socket, nor can full or read-only ones.
    () => path.join(makeSubstituteFolder(folder), BELL),
  ];
  const isFree = () => takeLock(lock);
  if ((await isFree()) || (await replaceFirst({ lockPath, bells, isFree, ...callbacks }))) {
    await listenAtFirst(bells, callbacks.onSecondLaunch);
    return true;
  }
  closeSync(lock);
  closeSync(directory);
  return false;
}

function openLock(lockPath: string): number {
  const { O_RDWR, O_CREAT, O_RDONLY, O_NOFOLLOW } = constants;
  try {
    return openSync(lockPath, O_RDWR | O_CREAT | O_NOFOLLOW, 0o600);
  } catch (error) {
    // A read-only file is enough for a lock.
    if (existsSync(lockPath)) return openSync(lockPath, O_RDONLY | O_NOFOLLOW);
    throw error;
  }
}

interface TakenLock extends Pick<LockCallbacks, "mayReplaceHanging"> {
  readonly lockPath: string;
  /** Addresses where the first process may listen. */
  readonly bells: readonly (() => string)[];
  /** Takes the lock if it is free. */
  readonly isFree: () => Promise<boolean>;
}

/** Resolves to true with the lock once the first process has ended, or to false if that process continues. */
async function replaceFirst({ lockPath, bells, isFree, mayReplaceHanging }: TakenLock): Promise<boolean> {
  let hangingAt = performance.now() + HANGING_AFTER_MS;
  const question = new AbortController();
  let answer: Promise<boolean> | null = null;
  try {
    for (;;) {
      // The lock is tried again after an answer, because a process that is killed also closes the connection.
      for (const bell of bells) if (await ring(bell())) return await isFree();
      if (await isFree()) return true;
      const owner = new LockOwner(lockPath);
      owner.continueIfStopped();
      if (performance.now() > hangingAt) {
        // A process that has just ended isn't ours either.
        if (!owner.isOurs && (await isFree())) return true;
        if (!owner.isOurs) throw new Error("A process of another user has locked the user-data folder.");
        answer ??= mayReplaceHanging(question.signal);
      }
      const pause = sleep(RETRY_MS, null);
      const mayReplace = await (answer ? Promise.race([answer, pause]) : pause);
      if (mayReplace === false) return false;
      if (mayReplace) {
        owner.kill();
        answer = null;
        hangingAt = performance.now() + HANGING_AFTER_MS;
      }
    }
  } finally {
    question.abort();
  }
}

/**
 * Locks the file with an external program, because Node.js can't. The lock belongs to the open file, so it stays when
 * that program ends.
 */
function takeLock(file: number): Promise<boolean> {
  return new Promise((resolve, reject) => {
    const helper = spawn("flock", ["--nonblock", "3"], { stdio: ["ignore", "ignore", "ignore", file] });
    helper.once("error", reject);
    helper.once("exit", (status) => {
      if (status === 0 || status === 1) resolve(status === 0);
      else reject(new Error(`The user-data folder cannot be locked: flock ended with status ${status}.`));
    });
  });
}

/** Without any socket the program still works, but a further start can't bring it to the front. */
async function listenAtFirst(bells: TakenLock["bells"], onSecondLaunch: () => boolean): Promise<void> {
  for (const bell of bells) {
    try {
      rmSync(bell(), { force: true });
      return await listen(bell(), onSecondLaunch);
    } catch {
      // The next address may work.
    }
  }
}

function listen(address: string, onSecondLaunch: () => boolean): Promise<void> {
  return new Promise((resolve, reject) => {
    const server = createServer((connection) => {
      connection.on("error", () => undefined);
      connection.end(onSecondLaunch() ? "" : ENDING);
    });
    server.once("error", reject);
    server.listen(address, () => {
      server.unref();
      resolve();
    });
  });
}

/** Asks the first process to come to the front. Resolves to false if it is ending or doesn't answer in time. */
function ring(address: string): Promise<boolean> {
  return new Promise((resolve) => {
    const connection = connect(address);
    let answer = "";
    connection.setEncoding("utf8").on("data", (text: string) => {
      answer += text;
    });
    connection.once("end", () => resolve(answer !== ENDING));
    connection.setTimeout(ANSWER_TIMEOUT_MS, () => connection.destroy());
    connection.on("error", () => undefined);
    connection.once("close", () => resolve(false));
  });
}
