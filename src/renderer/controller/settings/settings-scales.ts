import { describeProjectionCanvas } from "@lanternquill/projection-core/display/surface-geometry";
import { resolveOutputCanvas } from "@lanternquill/projection-core/settings/output-setup";
import { colon } from "@lanternquill/texts/colon";
import { leftToRight } from "@lanternquill/texts/text-direction";
import { projectionToolbarCopy } from "../../../common/texts/projection-toolbar-copy";
import type { EditedOutput } from "./use-settings-editor";

export type SettingsScales = {
  readonly canvas: string;
  readonly preview: string;
  readonly output: string;
};

/** Describes the canvas, and the scales at which it is drawn in the preview and on the output. */
export function describeSettingsScales(
  { output, settings }: EditedOutput,
  /** Null until the preview has been drawn. */
  previewScale: number | null,
  locale: string,
): SettingsScales {
  const copy = projectionToolbarCopy(locale);
  const { dimensions, percent } = describeProjectionCanvas(resolveOutputCanvas(settings), output.viewport);
  const previewPercent = previewScale === null ? "—" : `${Math.round(previewScale * 1000) / 10}%`;
  return {
    canvas: `${copy.sourceCanvas}${colon(locale)} ${leftToRight(dimensions)}`,
    preview: `${copy.previewScale}${colon(locale)} ${previewPercent}`,
    output: `${copy.outputScale}${colon(locale)} ${percent ?? copy.outputClosed}`,
  };
}
