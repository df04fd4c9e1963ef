import { spawn } from "node:child_process";
import { closeSync, constants, openSync, rmSync } from "node:fs";
import { connect, createServer } from "node:net";
import path from "node:path";
import { makePrivateFolder } from "./private-folder";

const LOCK_FILE = "instance.lock";
const BELL = "instance.socket";
const ANSWER_TIMEOUT_MS = 2_000;

/**
 * Allows only one process for each user-data folder. The lock is on a file in that folder, and the system releases it
 * even if the process is killed. A process that finds the lock taken connects to a socket beside it, which asks the
 * first process to come to the front.
 */
export async function lockFolder(folder: string, onSecondLaunch: () => void): Promise<boolean> {
  makePrivateFolder(folder);
  const { O_RDWR, O_CREAT, O_NOFOLLOW, O_DIRECTORY } = constants;
  // Both files stay open until the process ends.
  const lock = openSync(path.join(folder, LOCK_FILE), O_RDWR | O_CREAT | O_NOFOLLOW, 0o600);
  const directory = openSync(folder, O_DIRECTORY);
  // A socket path is limited to 107 bytes, and the folder's path is often longer.
  const bell = `/proc/self/fd/${directory}/${BELL}`;
  if (await takeLock(lock)) {
    rmSync(path.join(folder, BELL), { force: true });
    await listen(bell, onSecondLaunch);
    return true;
  }
  await ring(bell);
  closeSync(lock);
  closeSync(directory);
  return false;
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

function listen(address: string, onSecondLaunch: () => void): Promise<void> {
  return new Promise((resolve, reject) => {
    const server = createServer((connection) => {
      connection.on("error", () => undefined);
      connection.end();
      onSecondLaunch();
    });
    server.once("error", reject);
    server.listen(address, () => {
      server.unref();
      resolve();
    });
  });
}

function ring(address: string): Promise<void> {
  return new Promise((resolve) => {
    const connection = connect(address);
    connection.setTimeout(ANSWER_TIMEOUT_MS, () => connection.destroy());
    connection.on("error", () => undefined);
    connection.resume();
    connection.once("close", () => resolve());
  });
}
