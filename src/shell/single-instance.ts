import { createHash } from "node:crypto";
import { mkdirSync, realpathSync } from "node:fs";
import { connect, createServer } from "node:net";
import { userInfo } from "node:os";

const ANSWER_TIMEOUT_MS = 2_000;

/**
 * One process for each user-data folder. The lock is a socket without a file, which the system frees even
 * when the process is killed.
 *
 * Any user of the computer can connect to it. So a connection means "come to the front" and nothing else.
 */
export async function lockFolder(folder: string, onSecondLaunch: () => void): Promise<boolean> {
  mkdirSync(folder, { recursive: true });
  const owner = createHash("sha256")
    .update(`${userInfo().uid}\n${realpathSync(folder)}`)
    .digest("hex");
  const address = `\0lanternquill-${owner}`;
  if (await listen(address, onSecondLaunch)) return true;
  await tellFirstInstance(address);
  return false;
}

function listen(address: string, onSecondLaunch: () => void): Promise<boolean> {
  return new Promise((resolve, reject) => {
    const server = createServer((connection) => {
      connection.on("error", () => undefined);
      connection.end();
      onSecondLaunch();
    });
    server.once("error", (error: NodeJS.ErrnoException) => {
      if (error.code === "EADDRINUSE") resolve(false);
      else reject(error);
    });
    server.listen(address, () => {
      server.unref();
      resolve(true);
    });
  });
}

function tellFirstInstance(address: string): Promise<void> {
  return new Promise((resolve) => {
    const connection = connect(address);
    connection.setTimeout(ANSWER_TIMEOUT_MS, () => connection.destroy());
    connection.on("error", () => undefined);
    connection.resume();
    connection.once("close", () => resolve());
  });
}
