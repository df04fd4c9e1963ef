import { readFileSync } from "node:fs";
import { ForksPoolWorker, type PoolWorker } from "vitest/node";

type Message = Parameters<PoolWorker["send"]>[0];
type Task = Parameters<NonNullable<PoolWorker["canReuse"]>>[0];
type Files = Task["context"]["files"];

/**
 * Runs one file of tests after the other, since a process of its own costs more than most files. `fresh-modules.ts`
 * loads the modules anew for each. A page's window and replaced modules cannot be taken back, and open connections
 * of an earlier file do not bear a false clock: such a file is alone.
 */
class SharedProcess extends ForksPoolWorker implements PoolWorker {
  override readonly name = "shared-process";
  #isClean = true;

  override send(message: Message): void {
    if (message.type === "run") this.#isClean = leaveNothing(message.context.files);
    super.send(message);
  }

  canReuse({ context }: Task): boolean {
    return this.#isClean && leaveNothing(context.files);
  }
}

export const sharedProcesses = {
  name: "shared-process",
  createPoolWorker: (options: ConstructorParameters<typeof ForksPoolWorker>[0]) => new SharedProcess(options),
};

const NEEDS_OWN_PROCESS = /@vitest-environment|vi\.(mock|doMock|useFakeTimers)\(/;

function leaveNothing(files: Files): boolean {
  return files.every(({ filepath }) => !NEEDS_OWN_PROCESS.test(readFileSync(filepath, "utf8")));
}
