/*
 * Gathers the sizes of the safe area, the content and each visible text from the live page and
 * leaves the verdict to evaluateProjectionViewportFit.
 */
import type { ProjectionRendererModel } from "@lanternquill/projection-core/display/renderer-model";
import {
  evaluateProjectionViewportFit,
  type ProjectionViewportFit,
} from "@lanternquill/projection-core/display/surface-geometry";
import type { ProjectionCanvas } from "./projection-canvas";

/**
 * Measures whether the captions fit on the canvas. Call it after the page has been laid out, or it forces another
 * layout.
 */
export function viewportFit(
  { safe, content }: Pick<ProjectionCanvas, "safe" | "content">,
  { mode, visual }: ProjectionRendererModel,
): ProjectionViewportFit {
  if (mode === "blackout" || mode === "empty") return "fit";
  // The fields of a DOMRect are getters on its prototype, which a spread wouldn't copy, so they
  // are taken out by name.
  const { top, right, bottom, left } = content.getBoundingClientRect();
  // A hidden text has no client rects, so the filter below drops it.
  const texts = [...content.querySelectorAll(".projectionV1Text, .projectionV1Standby")];
  return evaluateProjectionViewportFit({
    mode,
    fontSizePx: visual.fontSizePx,
    measurements: {
      safe: safe.getBoundingClientRect(),
      content: { top, right, bottom, left, ...elementMeasurements(content) },
      textBlocks: texts.filter((text) => text.getClientRects().length > 0).map(elementMeasurements),
    },
  });
}

/**
 * A scroll size above the client size means that the contents overflow the element.
 */
function elementMeasurements({ clientWidth, scrollWidth, clientHeight, scrollHeight }: Element) {
  return { clientWidth, scrollWidth, clientHeight, scrollHeight };
}
