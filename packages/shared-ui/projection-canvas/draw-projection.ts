import type { ProjectionRendererModel } from "@lanternquill/projection-core/display/renderer-model";
import { buildProjectionSourceCanvasStyleVars } from "@lanternquill/projection-core/display/style-vars";
import type { ProjectionSurfaceSize } from "@lanternquill/projection-core/display/surface-geometry";
import { captionDirection } from "./caption-direction";
import type { ProjectionCanvas } from "./projection-canvas";
import { SCRIPT_FONTS } from "./script-fonts";

/** Texts that the canvas shows in addition to the captions. */
export interface ProjectionCanvasTexts {
  readonly outputLabel: string;
  readonly standbyText: string;
  readonly testCardLabel: string;
  readonly testCardText: string;
}

/**
 * Draws a model on a canvas. The canvas must already have the output's source size, because captions are measured on
 * it. The caller scales the canvas. Only changes elements that differ from the last drawing, so that a caption appears
 * with the next frame.
 */
export function drawProjection(
  canvas: ProjectionCanvas,
  model: ProjectionRendererModel,
  source: ProjectionSurfaceSize,
  texts: ProjectionCanvasTexts,
): void {
  const { visual } = model;
  canvas.canvas.dataset.mode = model.mode;
  applyStyleVars(canvas.canvas, model, source);
  setExclusiveClass(canvas.safe, "projectionV1V", visual.verticalPosition);
  setExclusiveClass(canvas.content, "projectionV1Align", visual.horizontalAlign);
  if (canvas.content.lang !== model.language) canvas.content.lang = model.language;
  canvas.content.classList.toggle("stage-direction", model.isStageDirection);
  canvas.content.style.translate = `${visual.offsetXPercent}% ${visual.offsetYPercent}%`;
  applyCue(canvas, model);
  applyTestCard(canvas, model, texts);
  fitText(canvas.text, model);
}

function applyStyleVars(
  canvas: HTMLElement,
  model: ProjectionRendererModel,
  source: ProjectionSurfaceSize,
): void {
  const visual = { ...model.visual, ...(model.mode === "cue" && model.captionFit) };
  const { fontFamily, ...properties } = buildProjectionSourceCanvasStyleVars({ visual }, source);
  for (const [name, value] of Object.entries(properties)) canvas.style.setProperty(name, value);
  canvas.style.fontFamily = `${fontFamily}, ${SCRIPT_FONTS}`;
}

/** The previous line is above the current speaker's name, or below it if the same speaker said both. */
function applyCue(canvas: ProjectionCanvas, model: ProjectionRendererModel): void {
  const isCue = model.mode === "cue";
  const previous = isCue ? model.previousLine : null;
  const other = previous?.sameRole === false ? previous : null;
  const same = previous?.sameRole ? previous : null;
  canvas.previousBefore.hidden = !other;
  showText(canvas.previousRole, other?.roleLabel || null);
  showCaption(canvas.previousBeforeText, other?.text ?? null, model);
  showText(canvas.role, (isCue && model.roleLabel) || null);
  canvas.previousAfter.hidden = !same;
  showCaption(canvas.previousAfterText, same?.text ?? null, model);
  showCaption(canvas.text, isCue ? model.text : null, model, model.phraseStarts);
  applyTextClasses([canvas.previousBeforeText, canvas.previousAfterText, canvas.text], model);
}

const KOREAN = /\p{sc=Hang}/u;
const IDEOGRAPHS = /[\p{sc=Han}\p{sc=Hira}\p{sc=Kana}]/u;

function showCaption(
  element: HTMLElement,
  text: string | null,
  { language }: ProjectionRendererModel,
  phraseStarts: readonly number[] = [],
): void {
  const direction = captionDirection(text ?? "", language);
  if (element.dir !== direction) element.dir = direction;
  element.classList.toggle("projectionV1WholeWords", phraseStarts.length > 0 || KOREAN.test(text ?? ""));
  // A very long phrase in Japanese or Chinese must be able to break where it reaches the end of its line.
  const breaksOnlyThere = phraseStarts.length > 0 && !IDEOGRAPHS.test(text ?? "");
  element.classList.toggle("projectionV1WholeHyphens", breaksOnlyThere);
  showText(element, text, phraseStarts);
}

function applyTextClasses(elements: readonly HTMLElement[], { visual }: ProjectionRendererModel): void {
  for (const { classList } of elements) {
    classList.toggle("projectionV1Shadow", visual.shadow);
    classList.toggle("projectionV1Outline", visual.outline);
  }
}

/**
 * Makes a caption smaller that doesn't fit. Its size was calculated with the letter widths of one font, but the desktop
 * may draw a wider one. Without a calculated size, it keeps the one that the operator has chosen.
 */
function fitText(text: HTMLElement, { captionFit }: ProjectionRendererModel): void {
  // A size from an earlier drawing must not affect this one.
  text.style.fontSize = "";
  if (!captionFit) return;
  let fontSizePx = Number.parseFloat(getComputedStyle(text).fontSize);
  // Lines that don't fit are in another column beside the text.
  while (text.scrollWidth > text.clientWidth && fontSizePx > 1) {
    fontSizePx = Math.floor(fontSizePx * 0.97);
    text.style.fontSize = `${fontSizePx}px`;
  }
}

function applyTestCard(
  canvas: ProjectionCanvas,
  { mode }: ProjectionRendererModel,
  texts: ProjectionCanvasTexts,
): void {
  const isTestCard = mode === "test_card";
  canvas.testCardFrame.hidden = !isTestCard;
  canvas.testCardCross.hidden = !isTestCard;
  showText(canvas.testCardLabel, isTestCard ? `${texts.testCardLabel} ${texts.outputLabel}` : null);
  showText(canvas.testCardOutput, isTestCard ? texts.outputLabel : null);
  showText(canvas.standby, isTestCard ? texts.testCardText : mode === "standby" ? texts.standbyText : null);
}

/** Shows the text. Lines can break at the given positions, even if the element's style forbids other breaks. */
function showText(element: HTMLElement, text: string | null, breaks: readonly number[] = []): void {
  element.hidden = text === null;
  // Writing the same text again would cause a new layout.
  if (element.textContent === (text ?? "") && element.childElementCount === breaks.length) return;
  element.textContent = text?.slice(0, breaks[0]) ?? "";
  for (const [index, start] of breaks.entries()) {
    element.append(document.createElement("wbr"), text?.slice(start, breaks[index + 1]) ?? "");
  }
}

/** Replaces the element's class with this prefix: for the value "top", the new one ends in "Top". */
function setExclusiveClass(element: HTMLElement, prefix: string, value: string): void {
  const wanted = `${prefix}${value.charAt(0).toUpperCase()}${value.slice(1)}`;
  if (element.classList.contains(wanted)) return;
  for (const name of [...element.classList]) if (name.startsWith(prefix)) element.classList.remove(name);
  element.classList.add(wanted);
}
