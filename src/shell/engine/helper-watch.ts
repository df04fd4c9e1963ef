import { readFileSync } from "node:fs";

const CHECK_INTERVAL_MS = 100;
/** Finding the child processes takes as long as reading their states, so it isn't done at each check. */
const CHECKS_PER_SEARCH = 5;
/** Process states: ended, but not yet reaped by the parent. */
const ENDED_STATES = ["Z", "X"];
/** Stopped by a signal. A process stopped by a debugger has another state. */
const STOPPED_STATE = "T";
/** Includes waiting for swapped-out memory. */
const WAITING_FOR_DISK_STATE = "D";

/**
 * Watches the helper processes through which the engine starts its pages. If a helper dies, the engine continues, but
 * shows every new page as an empty white window and reports nothing.
 *
 * A process that was stopped by a signal neither ends nor responds, so all processes get SIGCONT then. They must not
 * get it at other times: the engine stops the threads of a crashed page one by one to write a crash dump. A thread
 * that continues at that moment never stops, and the engine waits for it for ever.
 */
export function watchHelpers(
  engineProcess: number,
  callbacks: { readonly onDead: () => void; readonly onDiskWait: () => void },
): () => void {
  const helpers = new Set<number>();
  let family: readonly number[] = [];
  let checks = 0;
  const search = () => {
    family = familyOf(engineProcess);
    for (const child of childrenOf(engineProcess)) {
      if (!helpers.has(child) && isPageStarter(child)) helpers.add(child);
    }
  };
  const check = () => {
    if (helpers.size === 0 || checks % CHECKS_PER_SEARCH === 0) search();
    checks += 1;
    const states = family.map(stateOf);
    if (states.includes(STOPPED_STATE)) process.kill(-engineProcess, "SIGCONT");
    if (states.includes(WAITING_FOR_DISK_STATE)) callbacks.onDiskWait();
    for (const helper of helpers) {
      if (ENDED_STATES.includes(stateOf(helper))) callbacks.onDead();
    }
  };
  const timer = setInterval(() => {
    try {
      check();
    } catch {
      // For example, too many open files. That says nothing about the engine, so it must not be restarted.
    }
  }, CHECK_INTERVAL_MS);
  timer.unref();
  return () => clearInterval(timer);
}

/** Returns the process and all its descendants. */
function familyOf(processId: number): readonly number[] {
  return [processId, ...childrenOf(processId).flatMap(familyOf)];
}

function childrenOf(processId: number): readonly number[] {
  return readFact(processId, `task/${processId}/children`).split(" ").filter(Boolean).map(Number);
}

function isPageStarter(processId: number): boolean {
  return readFact(processId, "cmdline").includes("--type=zygote");
}

function stateOf(processId: number): string {
  const status = readFact(processId, "stat");
  // The state follows the process name, which is in brackets and can contain any character.
  return status.slice(status.lastIndexOf(")") + 2)[0] ?? "X";
}

/**
 * Returns "" if the process doesn't exist. Reads synchronously, because these files are in memory, and asynchronous
 * reads would take thirty times as much processor time.
 */
function readFact(processId: number, name: string): string {
  try {
    return readFileSync(`/proc/${processId}/${name}`, "utf8");
  } catch (error) {
    const { code } = error as NodeJS.ErrnoException;
    if (code === "ENOENT" || code === "ESRCH") return "";
    throw error;
  }
}
