import { constants } from "node:fs";
import * as disk from "node:fs/promises";
import path from "node:path";

// Replaces the file functions in a process that will be killed. The process dies just before the given disk operation,
// counting only those that change something. A write is half done by then.
//
// A kill loses nothing that was written, but a power cut does. So a rename fails here while an earlier change has not
// been flushed.

const WRITES = constants.O_WRONLY | constants.O_RDWR;

const lastOperation = Number(process.env.DIES_AT_OPERATION ?? 0);
let operations = 0;
/** Changed files and folders that a power cut would undo. */
const unflushed = new Set<string>();

/** Number of disk operations so far. */
export function countOperations(): number {
  return operations;
}

function beforeOperation(): void {
  if (isTheLast()) die();
}

function isTheLast(): boolean {
  operations += 1;
  return operations === lastOperation;
}

function die(): never {
  process.kill(process.pid, "SIGKILL");
  // The signal may take a moment.
  for (;;);
}

export const { access, lstat, readdir, readFile, realpath, stat } = disk;

export async function open(place: string, flags: string | number = "r", mode?: number) {
  const isForWriting = typeof flags === "string" ? flags !== "r" : (flags & WRITES) !== 0;
  if (isForWriting) {
    beforeOperation();
    unflushed.add(place).add(path.dirname(place));
  }
  const file = await disk.open(place, flags, mode);
  const writeFile = file.writeFile.bind(file);
  const sync = file.sync.bind(file);
  file.sync = async () => {
    beforeOperation();
    await sync();
    unflushed.delete(place);
  };
  file.writeFile = async (content) => {
    if (!isTheLast()) return writeFile(content);
    const bytes = Buffer.from(content as Uint8Array);
    await writeFile(bytes.subarray(0, bytes.length / 2));
    die();
  };
  return file;
}

export async function mkdir(folder: string, options?: Parameters<typeof disk.mkdir>[1]): Promise<void> {
  beforeOperation();
  const made = await disk.mkdir(folder, options);
  const isNew = made !== undefined || typeof options !== "object" || !options?.recursive;
  if (isNew) unflushed.add(path.dirname(folder));
}

export async function chmod(...change: Parameters<typeof disk.chmod>): Promise<void> {
  beforeOperation();
  await disk.chmod(...change);
}

export async function rename(from: string, to: string): Promise<void> {
  if (unflushed.size > 0) throw new Error(`A power cut would lose ${[...unflushed].join(", ")}.`);
  beforeOperation();
  await disk.rename(from, to);
  unflushed.add(path.dirname(from)).add(path.dirname(to));
}

// Functions that an import never calls. They only exist because bundled modules import them.
const refuse = async () => {
  throw new Error("An import must not call this function.");
};

export { refuse as copyFile, refuse as mkdtemp, refuse as rm };
