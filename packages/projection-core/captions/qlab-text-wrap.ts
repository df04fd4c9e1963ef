import { wrapStyledLine } from "./styled-line-breaks";

const DEFAULT_MAX_VISUAL_COLUMNS = 42;
const MIN_COLUMNS = 16;
const MIN_STYLED_COLUMNS = 2;
const MAX_STYLED_COLUMNS = 1024;
/** Share of the canvas width that captions use, so that they stay away from its edges. */
const USABLE_WIDTH = 0.9;

/** A style for QLab captions can be passed directly. */
export type QlabTextWrapOptions = {
  readonly canvasWidth?: number | null | undefined;
  /** In px of the canvas. */
  readonly fontSize?: number | null | undefined;
  /** Horizontal position of the text's centre on the canvas. */
  readonly horizontalPercent?: number | null | undefined;
  readonly maxVisualColumns?: number | null | undefined;
};

/**
 * Breaks a caption into the lines of its Text cue in QLab. If the canvas and the font size are known, their width
 * counts, otherwise a fixed number of columns. Existing texts in QLab are compared with the result by their words, not
 * by their line breaks. But breaking by columns must never change: the cloud does the same for the QLab cues in a signed
 * package, and a package whose cues differ is rejected.
 */
export function wrapQlabCaptionText(value: unknown, options: QlabTextWrapOptions = {}): string {
  const text = String(value ?? "");
  const styledLimit = styledColumnsOf(options);
  const lines = /[\r\n]/.test(text) ? text.split(/\r\n|\r|\n/) : [text];
  if (styledLimit !== null) return lines.flatMap((line) => wrapStyledLine(line, styledLimit)).join("\n");
  const limit = Math.max(MIN_COLUMNS, requestedColumnsOf(options));
  return lines.map((line) => wrapLine(line, limit)).join("\n");
}

function requestedColumnsOf({ maxVisualColumns }: QlabTextWrapOptions): number {
  return isFiniteNumber(maxVisualColumns) ? maxVisualColumns : DEFAULT_MAX_VISUAL_COLUMNS;
}

/** Returns the width in columns of half the font size. Null if the canvas or the font size is unknown. */
function styledColumnsOf(options: QlabTextWrapOptions): number | null {
  const { canvasWidth, fontSize, horizontalPercent, maxVisualColumns } = options;
  if (!isFiniteNumber(canvasWidth) || !isFiniteNumber(fontSize)) return null;
  if (canvasWidth <= 0 || fontSize <= 0) return null;
  const middle = isFiniteNumber(horizontalPercent) ? Math.min(100, Math.max(0, horizontalPercent)) : 50;
  const freeWidth = ((canvasWidth * Math.min(middle, 100 - middle)) / 50) * USABLE_WIDTH;
  const cap = maxVisualColumns === undefined ? MAX_STYLED_COLUMNS : requestedColumnsOf(options);
  return Math.max(MIN_STYLED_COLUMNS, Math.min(cap, (freeWidth / fontSize) * 2));
}

function isFiniteNumber(value: unknown): value is number {
  return typeof value === "number" && Number.isFinite(value);
}

function wrapLine(line: string, limit: number): string {
  const text = line.trim();
  if (visualWidth(text) <= limit) return line;
  // Texts without spaces, such as Japanese, are broken at the maximum width.
  const tokens = text.includes(" ") ? text.split(/\s+/) : splitLongToken(text, limit);
  let wrapped = "";
  /** Width of the current line. Null if the next word must start a new line. */
  let lineWidth: number | null = null;
  for (const token of tokens) {
    const width = visualWidth(token);
    if (width > limit) {
      wrapped += `${wrapped && "\n"}${splitLongToken(token, limit).join("\n")}`;
      lineWidth = null;
    } else if (lineWidth !== null && lineWidth + 1 + width <= limit) {
      wrapped += ` ${token}`;
      lineWidth += 1 + width;
    } else {
      wrapped += `${wrapped && "\n"}${token}`;
      lineWidth = width;
    }
  }
  return wrapped;
}

function splitLongToken(token: string, limit: number): readonly string[] {
  const chunks: string[] = [];
  let chunk = "";
  let width = 0;
  for (const character of token) {
    const characterWidth = visualWidth(character);
    if (chunk !== "" && width + characterWidth > limit) {
      chunks.push(chunk);
      chunk = "";
      width = 0;
    }
    chunk += character;
    width += characterWidth;
  }
  if (chunk !== "") chunks.push(chunk);
  return chunks;
}

/** ASCII characters take one column, all others two. */
function visualWidth(text: string): number {
  let width = 0;
  for (let index = 0; index < text.length; index += 1) {
    const code = text.codePointAt(index) ?? 0;
    width += code <= 0x7f ? 1 : 2;
    if (code > 0xffff) index += 1;
  }
  return width;
}
