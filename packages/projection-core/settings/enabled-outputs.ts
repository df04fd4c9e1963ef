import type { ProjectionSetup } from "./setup-schema";

/**
 * Whether a show uses the output at this position of its list: it uses the first ones, as many as the screen
 * count says. Every output stores a count of its own; for the show, the first output's one holds.
 */
export function isOutputEnabled(
  index: number,
  { screenCount }: Pick<ProjectionSetup, "screenCount">,
): boolean {
  return index < Number(screenCount);
}
