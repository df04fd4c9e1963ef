import { readFileSync } from "node:fs";

/** Memory of a process and its descendants. Shared pages are divided among the processes that share them. */
export function residentMib(processId: number): number {
  return processTree(processId).reduce((sum, id) => sum + readMib(id, "Pss"), 0);
}

/** The same without the pages of program files, whose share depends on what else runs on the computer. */
export function ownMemoryMib(processId: number): number {
  return readMib(processId, "Pss") - readMib(processId, "Pss_File");
}

/** A process and all that it has started. */
export function processTree(processId: number): readonly number[] {
  const children = readFileSync(`/proc/${processId}/task/${processId}/children`, "utf8").match(/\d+/g) ?? [];
  return [processId, ...children.flatMap((child) => processTree(Number(child)))];
}

function readMib(processId: number, field: string): number {
  const memory = readFileSync(`/proc/${processId}/smaps_rollup`, "utf8");
  const kib = new RegExp(`^${field}:\\s+(\\d+)`, "m").exec(memory)?.[1] ?? 0;
  return Number(kib) / 1024;
}
