import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import { getDozCopy } from "@lanternquill/shared-ui/operator-console/copy/doz-copy";

const LABELS = { main: "a", "screen-b": "b", "screen-c": "c" } as const;

/** Name of an output on the screen, such as "Screen A". */
export function outputName(outputId: ProjectionOutputId, locale: string): string {
  return getDozCopy(locale).projectionV1.projectionSetup.screenLabels[LABELS[outputId]];
}
