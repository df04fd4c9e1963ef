import type { ProjectionRendererVisual } from "@lanternquill/projection-core/display/renderer-model";

type SafeAreaGuideProps = {
  readonly visual: ProjectionRendererVisual;
  /** px of the output's canvas */
  readonly width: number;
  readonly height: number;
};

/** Frames for the safe area of a screen, and for the approximate area of its captions. */
export function SafeAreaGuide({ visual, width, height }: SafeAreaGuideProps) {
  const inset = safeInset(visual, { width, height });
  return (
    <svg className="safe-area-guide" viewBox={`0 0 ${width} ${height}`} aria-hidden="true">
      <rect className="safe-area-guide__edge" width={width} height={height} />
      <rect
        className="safe-area-guide__safe"
        x={inset}
        y={inset}
        width={Math.max(0, width - 2 * inset)}
        height={Math.max(0, height - 2 * inset)}
      />
      <path
        className="safe-area-guide__cross"
        d={`M ${width / 2} 0 V ${height} M 0 ${height / 2} H ${width}`}
      />
      <rect className="safe-area-guide__captions" {...captionArea(visual, { width, height })} />
    </svg>
  );
}

type Size = { readonly width: number; readonly height: number };

function safeInset({ safeAreaPercent }: ProjectionRendererVisual, { width, height }: Size): number {
  return (Math.min(width, height) * safeAreaPercent) / 100;
}

/** Estimates the area without measuring text. Offsets are percentages of the area's own size, as for real captions. */
function captionArea(visual: ProjectionRendererVisual, screen: Size): Size & { x: number; y: number } {
  const { maxLines, lineHeight, maxWidthPercent, safeAreaPercent } = visual;
  const widthPercent = Math.min(maxWidthPercent, Math.max(10, 100 - 2 * safeAreaPercent));
  const heightPercent = Math.min(34, Math.max(8, maxLines * lineHeight * 7));
  const width = (screen.width * widthPercent) / 100;
  const height = (screen.height * heightPercent) / 100;
  const inset = safeInset(visual, screen);
  const x = { left: inset, center: (screen.width - width) / 2, right: screen.width - inset - width };
  const y = { top: inset, center: (screen.height - height) / 2, bottom: screen.height - inset - height };
  return {
    x: x[visual.horizontalAlign] + (width * visual.offsetXPercent) / 100,
    y: y[visual.verticalPosition] + (height * visual.offsetYPercent) / 100,
    width,
    height,
  };
}
