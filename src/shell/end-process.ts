/** Number of native calls that block a thread, perhaps for ever. */
let waitingThreads = 0;

/** Counts a native call while it runs, because Node.js doesn't report the threads of native modules. */
export async function countThread<Result>(nativeCall: Promise<Result>): Promise<Result> {
  waitingThreads += 1;
  try {
    return await nativeCall;
  } finally {
    waitingThreads -= 1;
  }
}

/**
 * Ends the process immediately. `process.exit` alone waits for all threads. If the user never answered the keyring's
 * password dialog, the process would stay and keep the lock, so that the program could not be started again.
 */
export function endProcess(status: number): never {
  // Registered last, so that all other exit listeners have run. SIGKILL loses the exit status, which nothing needs.
  process.once("exit", () => {
    if (waitingThreads > 0 || isResolvingName()) {
      process.kill(process.pid, "SIGKILL");
    }
  });
  process.exit(status);
}

/** Without a network, looking up a name can block a thread for half a minute. */
function isResolvingName(): boolean {
  return process.getActiveResourcesInfo().includes("GetAddrInfoReqWrap");
}
