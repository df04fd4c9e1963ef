/**
 * Ends the process immediately. `process.exit` alone waits for all threads, and without a network, looking up a name
 * can block a thread for half a minute.
 */
export function endProcess(status: number): never {
  // Registered last, so that all other exit listeners have run. SIGKILL loses the exit status, which nothing needs.
  process.once("exit", () => {
    if (process.getActiveResourcesInfo().includes("GetAddrInfoReqWrap")) process.kill(process.pid, "SIGKILL");
  });
  process.exit(status);
}
