/*
 * Captions are drawn as HTML paragraphs inside an SVG whose view box has the canvas's own pixel
 * size. Each caption's style is handed to its paragraph as CSS custom properties, while the
 * language sets the key and the `lang` attribute. The test card adds a frame and a centre cross
 * beneath the captions. The drawing is hidden from assistive technology.
 */
import { QLAB_FONT_FAMILIES } from "@lanternquill/runtime-client/qlab/display-style";
import { customProperties } from "@lanternquill/shared-ui/operator-console/custom-properties";
import type { AlignedStyle } from "./display-settings";

/**
 * Fraction of the width and of the height that the test card's frame leaves free on each side.
 */
const SAFE_AREA = 0.05;

type CanvasPreviewProps = {
  readonly canvas: AlignedStyle;
  readonly captions: readonly {
    /**
     * Serves as the React key, so a language may appear only once in the list.
     */
    readonly language: string;
    readonly style: AlignedStyle;
    readonly text: string;
  }[];
  readonly isTestCard: boolean;
};

/**
 * Draws QLab's canvas in its own pixels and scales it as a whole, so that the layout doesn't depend on the dialog's
 * size.
 */
export function CanvasPreview({ canvas, captions, isTestCard }: CanvasPreviewProps) {
  const { canvasWidth: width, canvasHeight: height } = canvas;
  // The right and bottom edges are mirrored from these two values. On a canvas of 1920 × 1080,
  // left is 96 and top is 54, so the frame ends at 1824 and 1026, and the lines cross at 960, 540.
  const [left, top] = [width * SAFE_AREA, height * SAFE_AREA];
  return (
    <svg className="qlab-canvas" viewBox={`0 0 ${width} ${height}`} aria-hidden="true">
      {isTestCard && (
        <path
          d={`M${left} ${top}H${width - left}V${height - top}H${left}ZM${width / 2} ${top}V${height - top}M${left} ${height / 2}H${width - left}`}
        />
      )}
      <foreignObject width={width} height={height}>
        {captions.map(({ language, style, text }) => (
          <p
            key={language}
            lang={language}
            dir="auto"
            style={customProperties({
              "--family": `"${style.fontFamily}"`,
              "--weight": fontStyleOf(style) === "Bold" ? "bold" : "normal",
              "--size": `${style.fontSize}px`,
              "--color": style.textColor,
              "--alignment": style.textAlignment,
              "--horizontal": `${style.horizontalPercent}%`,
              "--vertical": `${style.verticalPercent}%`,
            })}
          >
            {text}
          </p>
        ))}
      </foreignObject>
    </svg>
  );
}

/**
 * The weight depends on the family alone. A family that isn't in the list gives undefined, which
 * is drawn with normal weight.
 */
function fontStyleOf({ fontFamily }: AlignedStyle): string | undefined {
  return QLAB_FONT_FAMILIES.find(({ family }) => family === fontFamily)?.fontStyle;
}
