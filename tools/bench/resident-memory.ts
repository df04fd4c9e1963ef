import { readFileSync } from "node:fs";

/** Of a process and all that it has started, shared pages divided among those that share them. */
export function residentMib(processId: number): number {
  const own = /^Pss:\s+(\d+)/m.exec(readFileSync(`/proc/${processId}/smaps_rollup`, "utf8"))?.[1];
  const children = readFileSync(`/proc/${processId}/task/${processId}/children`, "utf8").trim().split(" ");
  return children
    .filter((child) => child !== "")
    .reduce((sum, child) => sum + residentMib(Number(child)), Number(own ?? 0) / 1024);
}
