import type { ProjectionOutputRuntime } from "../../../common/contract/controller-projection";
import type { DisplaySummary } from "../../../common/contract/controller-snapshot";

/**
 * Returns the id of the display on which an output would open, or an empty string for none. If the show expects a
 * certain display, no other one replaces it, because the audience may not be able to see that.
 */
export function resolveProjectionDisplaySelection({
  displays,
  output,
  outputs,
  selectedDisplayId,
}: {
  readonly displays: readonly DisplaySummary[];
  readonly output: ProjectionOutputRuntime;
  readonly outputs: readonly ProjectionOutputRuntime[];
  readonly selectedDisplayId?: string | undefined;
}): string {
  if (output.displayId !== null && displays.some(({ id }) => id === output.displayId))
    return output.displayId;
  const free = displays.filter(({ id }) => !isDisplayTaken(id, output, outputs));
  if (selectedDisplayId && free.some(({ id }) => id === selectedDisplayId)) return selectedDisplayId;

  const chosen = output.expectedDisplayId
    ? findExpectedDisplay(output, free)
    : (free.find(({ internal }) => internal) ?? free.find(({ primary }) => primary) ?? free[0]);
  return chosen?.id ?? "";
}

/** Finds the display that the operator chose last for the output, or else the one that the show specifies. */
export function findExpectedDisplay(
  { expectedDisplayId }: Pick<ProjectionOutputRuntime, "expectedDisplayId">,
  displays: readonly DisplaySummary[],
): DisplaySummary | undefined {
  return displays.find(({ id, label }) => id === expectedDisplayId || label === expectedDisplayId);
}

/** Whether another output is open on the display. */
export function isDisplayTaken(
  displayId: string,
  output: ProjectionOutputRuntime,
  outputs: readonly ProjectionOutputRuntime[],
): boolean {
  return outputs.some(
    (other) => other.outputId !== output.outputId && other.open && other.displayId === displayId,
  );
}
