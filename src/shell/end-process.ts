/** Threads that wait for the system, perhaps for ever. */
let waitingThreads = 0;

/** Node.js does not list the calls of native modules among its own. */
export async function countThread<Result>(nativeCall: Promise<Result>): Promise<Result> {
  waitingThreads += 1;
  try {
    return await nativeCall;
  } finally {
    waitingThreads -= 1;
  }
}

/**
 * Ends the process now. `process.exit` alone first waits for every thread: a question for the keyring's password
 * that nobody answers would keep the process, and so every later start from opening a window.
 */
export function endProcess(status: number): never {
  // The last listener: the others have done their work by then. The status is lost, and only matters to a shell.
  process.once("exit", () => {
    if (waitingThreads > 0 || isResolvingName()) {
      process.kill(process.pid, "SIGKILL");
    }
  });
  process.exit(status);
}

/** Without a network, the name servers keep a thread waiting for up to half a minute. */
function isResolvingName(): boolean {
  return process.getActiveResourcesInfo().includes("GetAddrInfoReqWrap");
}
