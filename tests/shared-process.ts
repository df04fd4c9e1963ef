import { readFileSync } from "node:fs";
import { ForksPoolWorker, type PoolWorker } from "vitest/node";

type Message = Parameters<PoolWorker["send"]>[0];
type Task = Parameters<NonNullable<PoolWorker["canReuse"]>>[0];
type Files = Task["context"]["files"];

/**
 * Runs test files one after the other in a shared process, because starting a process takes longer than most files.
 * `fresh-modules.ts` reloads the modules for each file. Some files need their own process: those with a DOM or with
 * replaced modules, which can't be undone, and those with fake timers, which disturb connections left open by earlier
 * files.
 */
class SharedProcess extends ForksPoolWorker implements PoolWorker {
  override readonly name = "shared-process";
  #isClean = true;

  override send(message: Message): void {
    if (message.type === "run") this.#isClean = canShareProcess(message.context.files);
    super.send(message);
  }

  canReuse({ context }: Task): boolean {
    return this.#isClean && canShareProcess(context.files);
  }
}

export const sharedProcesses = {
  name: "shared-process",
  createPoolWorker: (options: ConstructorParameters<typeof ForksPoolWorker>[0]) => new SharedProcess(options),
};

const NEEDS_OWN_PROCESS = /@vitest-environment|vi\.(mock|doMock|useFakeTimers)\(/;

function canShareProcess(files: Files): boolean {
  return files.every(({ filepath }) => !NEEDS_OWN_PROCESS.test(readFileSync(filepath, "utf8")));
}
