import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";

const LETTERS = { main: "A", "screen-b": "B", "screen-c": "C" } as const;

/** Letter that identifies an output where there is no room for its name. */
export function outputLetter(outputId: ProjectionOutputId): "A" | "B" | "C" {
  return LETTERS[outputId];
}
