import type { ProjectionRendererModel } from "@lanternquill/projection-core/display/renderer-model";
import { calculateProjectionPreviewScale } from "@lanternquill/projection-core/display/surface-geometry";
import { useLayoutEffect, useRef } from "react";
import { drawProjection, type ProjectionCanvasTexts } from "./draw-projection";
import { createProjectionCanvas } from "./projection-canvas";

export interface ProjectionPreviewCanvasProps extends Partial<ProjectionCanvasTexts> {
  readonly model: ProjectionRendererModel;
  readonly sourceWidth: number;
  readonly sourceHeight: number;
  /** Called with the new scale when the preview is resized. Ignores CSS transforms of surrounding elements. */
  readonly onScale?: ((scale: number) => void) | undefined;
}

/** A scaled-down copy of what an output shows, with the same line breaks. Fills the nearest positioned container. */
export function ProjectionPreviewCanvas({
  model,
  sourceWidth,
  sourceHeight,
  outputLabel = "",
  standbyText = "",
  testCardLabel = "",
  testCardText = "",
  onScale,
}: ProjectionPreviewCanvasProps) {
  const area = useRef<HTMLDivElement>(null);
  const canvas = useRef<ReturnType<typeof createProjectionCanvas>>(null);
  const draw = useRef(() => {});

  useLayoutEffect(() => {
    canvas.current = createProjectionCanvas();
    area.current?.replaceChildren(canvas.current.canvas);
  }, []);

  useLayoutEffect(() => {
    const frame = area.current;
    const drawing = canvas.current?.canvas;
    if (!frame || !drawing) return;
    drawing.classList.add("projection-preview-canvas");
    drawing.style.width = `${sourceWidth}px`;
    drawing.style.height = `${sourceHeight}px`;
    const applyScale = () => {
      const { clientWidth: previewWidth, clientHeight: previewHeight } = frame;
      const scale = calculateProjectionPreviewScale({
        previewWidth,
        previewHeight,
        sourceWidth,
        sourceHeight,
      });
      // A hidden frame has no size. Keep the last scale, which is right again when the frame reappears.
      if (scale === 0) return;
      drawing.style.scale = String(scale);
      onScale?.(scale);
      // A caption that was drawn while the frame was hidden couldn't be measured.
      draw.current();
    };
    applyScale();
    const observer = new ResizeObserver(applyScale);
    observer.observe(frame);
    return () => observer.disconnect();
  }, [sourceWidth, sourceHeight, onScale]);

  // Must run after the effect above, which sets the size of the canvas. Captions are measured on it.
  useLayoutEffect(() => {
    const texts = { outputLabel, standbyText, testCardLabel, testCardText };
    draw.current = () => {
      if (!canvas.current) return;
      drawProjection(canvas.current, model, { width: sourceWidth, height: sourceHeight }, texts);
    };
    draw.current();
  }, [model, sourceWidth, sourceHeight, outputLabel, standbyText, testCardLabel, testCardText]);

  return <div ref={area} className="projection-preview-area" />;
}
