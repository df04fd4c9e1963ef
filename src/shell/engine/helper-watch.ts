import { readFile } from "node:fs/promises";

const LOOK_MS = 100;
/** In the system's list of processes: ended, and not yet forgotten by its parent. */
const ENDED_STATES = ["Z", "X"];

/**
 * The engine starts its pages through helpers of its own. When one of these dies, the engine lives on, shows every
 * further page as an empty white window, and tells nobody.
 *
 * A process of the engine that somebody has stopped neither ends nor answers. So all are told to go on, which means
 * nothing to those that do.
 */
export function watchHelpers(engineProcess: number, onDead: () => void): () => void {
  const helpers = new Set<number>();
  let isLooking = false;
  const look = async () => {
    continueAll(engineProcess);
    for (const child of await childrenOf(engineProcess)) {
      if (!helpers.has(child) && (await isPageStarter(child))) helpers.add(child);
    }
    for (const helper of helpers) {
      if (await hasEnded(helper)) onDead();
    }
  };
  const timer = setInterval(() => {
    if (isLooking) return;
    isLooking = true;
    look()
      .catch(() => undefined)
      .finally(() => {
        isLooking = false;
      });
  }, LOOK_MS);
  timer.unref();
  return () => clearInterval(timer);
}

function continueAll(engineProcess: number): void {
  try {
    process.kill(-engineProcess, "SIGCONT");
  } catch {
    // It has just ended, or is not yet the head of its group.
  }
}

async function childrenOf(processId: number): Promise<readonly number[]> {
  const list = await readFile(`/proc/${processId}/task/${processId}/children`, "utf8");
  return list.split(" ").filter(Boolean).map(Number);
}

async function isPageStarter(processId: number): Promise<boolean> {
  const commandLine = await readFile(`/proc/${processId}/cmdline`, "utf8").catch(() => "");
  return commandLine.includes("--type=zygote");
}

async function hasEnded(processId: number): Promise<boolean> {
  const status = await readFile(`/proc/${processId}/stat`, "utf8").catch((error: NodeJS.ErrnoException) => {
    if (error.code === "ENOENT" || error.code === "ESRCH") return null;
    // Such as too many open files: that tells nothing of the process, and must not cost the captions.
    throw error;
  });
  // The state follows the name, which stands in brackets and may hold anything.
  const state = status?.slice(status.lastIndexOf(")") + 2)[0];
  return state === undefined || ENDED_STATES.includes(state);
}
