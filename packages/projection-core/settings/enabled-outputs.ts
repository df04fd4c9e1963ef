import type { ProjectionSetup } from "./setup-schema";

/**
 * Returns whether the show uses the output with this index. The screen count is the number of outputs in use. Every
 * output has a copy of it, but only the first output's counts.
 */
export function isOutputEnabled(
  index: number,
  { screenCount }: Pick<ProjectionSetup, "screenCount">,
): boolean {
  return index < Number(screenCount);
}
