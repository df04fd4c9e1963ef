import { customProperties } from "@lanternquill/shared-ui/operator-console/custom-properties";
import { type ReactNode, useLayoutEffect, useRef, useState } from "react";

const CANVAS_WIDTH_PX = 1280;
const MARGINS = 40;
const LARGEST_SCALE = 1.125;

/** Rounds down, so that the canvas is never wider than the page. */
export function settingsCanvasScale(pageWidth: number): number {
  const fit = Math.max(0, pageWidth - MARGINS) / CANVAS_WIDTH_PX;
  return Math.floor(Math.min(fit, LARGEST_SCALE) * 1000) / 1000;
}

export function useSettingsCanvasScale(): number {
  const [scale, setScale] = useState(1);
  useLayoutEffect(() => {
    const page = document.documentElement;
    const measure = () => setScale(settingsCanvasScale(page.clientWidth));
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(page);
    return () => observer.disconnect();
  }, []);
  return scale;
}

type SettingsCanvasProps = { readonly scale: number; readonly children: ReactNode };

/** Lays out the editor at a fixed width and scales it as a whole, so that it looks the same in every window. */
export function SettingsCanvas({ scale, children }: SettingsCanvasProps) {
  const canvas = useRef<HTMLDivElement>(null);
  const [height, setHeight] = useState(0);
  useLayoutEffect(() => {
    const area = canvas.current;
    if (!area) return;
    // `offsetHeight` ignores the scale, so changing one doesn't trigger a change of the other.
    const measure = () => setHeight(area.offsetHeight);
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(area);
    return () => observer.disconnect();
  }, []);
  const sizes = {
    "--canvas-width": `${CANVAS_WIDTH_PX}px`,
    "--canvas-height": `${height}px`,
    "--canvas-scale": scale,
  };
  return (
    <div className="settings-canvas-frame" style={customProperties(sizes)}>
      <div ref={canvas} className="settings-canvas">
        {children}
      </div>
    </div>
  );
}
