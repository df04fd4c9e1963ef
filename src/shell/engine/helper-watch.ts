import { readFileSync } from "node:fs";

const LOOK_MS = 100;
/** In the system's list of processes: ended, and not yet forgotten by its parent. */
const ENDED_STATES = ["Z", "X"];
/** Stopped by somebody. One that a debugger has stopped is in another state. */
const STOPPED_STATE = "T";
/** Also while its memory comes back from the swap space. */
const WAITING_FOR_DISK_STATE = "D";

/**
 * The engine starts its pages through helpers of its own. When one of these dies, the engine lives on, shows every
 * further page as an empty white window, and tells nobody.
 *
 * A process of the engine that somebody has stopped neither ends nor answers. Then all are told to go on, and only
 * then: the engine stops a page that has crashed, thread by thread, to write down what is left of it. A thread told to
 * go on at that moment never stops, and the engine waits for it, with the page's window, for ever.
 */
export function watchHelpers(
  engineProcess: number,
  notices: { readonly onDead: () => void; readonly onDiskWait: () => void },
): () => void {
  const helpers = new Set<number>();
  const look = () => {
    const states = familyOf(engineProcess).map(stateOf);
    if (states.includes(STOPPED_STATE)) process.kill(-engineProcess, "SIGCONT");
    if (states.includes(WAITING_FOR_DISK_STATE)) notices.onDiskWait();
    for (const child of childrenOf(engineProcess)) {
      if (!helpers.has(child) && isPageStarter(child)) helpers.add(child);
    }
    for (const helper of helpers) {
      if (ENDED_STATES.includes(stateOf(helper))) notices.onDead();
    }
  };
  const timer = setInterval(() => {
    try {
      look();
    } catch {
      // Such as too many open files: that tells nothing of the engine, and must not cost the captions.
    }
  }, LOOK_MS);
  timer.unref();
  return () => clearInterval(timer);
}

/** The process with all that it has started. */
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
  // The state follows the name, which stands in brackets and may hold anything.
  return status.slice(status.lastIndexOf(")") + 2)[0] ?? "X";
}

/**
 * Empty when there is no such process. Read at once: these are no files on a disk, and handing so many small reads to
 * other threads would cost thirty times as much.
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
