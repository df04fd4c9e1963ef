import { readFileSync } from "node:fs";

/** Memory of a process and its descendants. Shared pages are divided among the processes that share them. */
export function residentMib(processId: number): number {
  return processTree(processId).reduce((sum, id) => sum + readMib(id, "Pss"), 0);
}

/** Memory of one process without its program files. The share of those depends on what else is running. */
export function ownMemoryMib(processId: number): number {
  return readMib(processId, "Pss") - readMib(processId, "Pss_File");
}

/** Returns the ids of a process and all its descendants. */
export function processTree(processId: number): readonly number[] {
  const children = readFileSync(`/proc/${processId}/task/${processId}/children`, "utf8").match(/\d+/g) ?? [];
  return [processId, ...children.flatMap((child) => processTree(Number(child)))];
}

function readMib(processId: number, field: string): number {
  const memory = readFileSync(`/proc/${processId}/smaps_rollup`, "utf8");
  const kib = new RegExp(`^${field}:\\s+(\\d+)`, "m").exec(memory)?.[1] ?? 0;
  return Number(kib) / 1024;
}
