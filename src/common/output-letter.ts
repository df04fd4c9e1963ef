import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";

const LETTERS = { main: "A", "screen-b": "B", "screen-c": "C" } as const;

/** What tells an output from the others where there is no room for a name. */
export function outputLetter(outputId: ProjectionOutputId): "A" | "B" | "C" {
  return LETTERS[outputId];
}
