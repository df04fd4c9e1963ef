import { closeSync, openSync, readFileSync, readSync } from "node:fs";

const PAGE_BYTES = 4096;
const MIB = 1024 * 1024;
/**
 * A line of /proc/…/maps: start, end, access, offset in the file, device and file number, path. Shared memory also has a
 * path, but is no file.
 */
const PROGRAM_FILE = /^(\w+)-(\w+) \S+ (\w+) (\S+ \d+) +\/(?!memfd|SYSV|dev)/gm;
/** Bits of an entry of /proc/…/pagemap: the page is in memory, and its contents are the file's. */
const UNCHANGED_IN_MEMORY = (1n << 63n) | (1n << 61n);

/**
 * Memory of a process and its descendants, followed by the program files that they have in memory. The system drops and
 * reloads these files as it likes, and other programs use them, too, so they are no part of the first figure.
 */
export function memoryOf(processId: number): string {
  const processes = processTree(processId);
  const ownMib = processes.reduce((sum, id) => sum + ownMemoryMib(id), 0);
  const filesMib = (new Set(processes.flatMap(filePages)).size * PAGE_BYTES) / MIB;
  return `${Math.round(ownMib)} + ${Math.round(filesMib)} MiB`;
}

/** Memory of a process without its program files. Shared pages are divided among the processes that share them. */
export function ownMemoryMib(processId: number): number {
  return readMib(processId, "Pss") - readMib(processId, "Pss_File");
}

/** A process and all that it has started. */
export function processTree(processId: number): readonly number[] {
  const children = readFileSync(`/proc/${processId}/task/${processId}/children`, "utf8").match(/\d+/g) ?? [];
  const descendants = children.flatMap((child) => {
    try {
      return processTree(Number(child));
    } catch {
      // The child has just ended.
      return [];
    }
  });
  return [processId, ...descendants];
}

/** Device, file and page number of each page of a program file that the process has in memory. */
function filePages(processId: number): readonly string[] {
  const maps = readFileSync(`/proc/${processId}/maps`, "utf8");
  const pageMap = openSync(`/proc/${processId}/pagemap`, "r");
  const pages: string[] = [];
  for (const [, start, end, offset, file] of maps.matchAll(PROGRAM_FILE)) {
    const [first = 0, last = 0, inFile = 0] = [start, end, offset].map(
      (hex) => Number(`0x${hex}`) / PAGE_BYTES,
    );
    const entries = new BigUint64Array(last - first);
    readSync(pageMap, entries, 0, entries.byteLength, first * entries.BYTES_PER_ELEMENT);
    for (const [page, entry] of entries.entries()) {
      if ((entry & UNCHANGED_IN_MEMORY) === UNCHANGED_IN_MEMORY) pages.push(`${file} ${inFile + page}`);
    }
  }
  closeSync(pageMap);
  return pages;
}

function readMib(processId: number, field: string): number {
  const memory = readFileSync(`/proc/${processId}/smaps_rollup`, "utf8");
  const kib = new RegExp(`^${field}:\\s+(\\d+)`, "m").exec(memory)?.[1] ?? 0;
  return Number(kib) / 1024;
}
