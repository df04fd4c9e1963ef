import { describeProjectionCanvas } from "@lanternquill/projection-core/display/surface-geometry";
import { colon } from "@lanternquill/texts/colon";
import { fillText } from "@lanternquill/texts/fill-text";
import { formatSignedPercent } from "@lanternquill/texts/signed-percent";
import { leftToRight } from "@lanternquill/texts/text-direction";
import type { ProjectionQuickAction } from "../../common/contract/projection-quick-action";
import type { ProjectionOutputSnapshot } from "../../common/contract/projection-snapshot";
import type { DrawnSnapshot } from "./drawn-snapshot";
import { pageButton, pageElement, setText } from "./page-elements";
import { labelToolbar, type ToolbarCopy, toolbarCopy } from "./toolbar-labels";
import type { ToolbarVisibility } from "./toolbar-visibility";
import type { WindowRequests } from "./window-requests";

const QUICK_ACTIONS: Readonly<Record<string, ProjectionQuickAction>> = {
  "font-size-decrease": { type: "change_font_size", delta: -1 },
  "font-size-increase": { type: "change_font_size", delta: 1 },
  "font-size-auto": { type: "auto_font_size" },
  "position-up": { type: "nudge_vertical", delta: -2 },
  "position-down": { type: "nudge_vertical", delta: 2 },
  "position-left": { type: "nudge_horizontal", delta: -2 },
  "position-right": { type: "nudge_horizontal", delta: 2 },
  "position-reset": { type: "reset_offsets" },
  "safe-area-toggle": { type: "toggle_safe_area_guide" },
  "transparent-toggle": { type: "toggle_transparent_background" },
};

const MOVE_KEYS: ReadonlyMap<string, "left" | "right" | "up" | "down"> = new Map([
  ["ArrowLeft", "left"],
  ["ArrowRight", "right"],
  ["ArrowUp", "up"],
  ["ArrowDown", "down"],
]);

/** The buttons of the toolbar and their labels. */
export class Toolbar {
  readonly #toolbar: HTMLElement;
  readonly #consoleHint = pageElement("console-hint");
  readonly #moveHandle = pageElement("projection-window-drag");
  readonly #moveHint = pageElement("projection-window-move-hint");
  readonly #fontSize = pageElement("font-size-value");
  readonly #fontSizeAuto = pageElement("font-size-auto");
  readonly #canvasMetrics = pageElement("projection-canvas-metrics");
  readonly #positionReadout = pageElement("position-readout");
  readonly #safeArea = pageElement("safe-area-toggle");
  readonly #transparent = pageButton("transparent-toggle");
  readonly #fullscreen = pageElement("fullscreen-toggle");
  /** Texts of the labels that are on the page. */
  #labelled: ToolbarCopy | null = null;

  constructor(
    toolbar: HTMLElement,
    drawn: DrawnSnapshot,
    requests: WindowRequests,
    visibility: ToolbarVisibility,
  ) {
    this.#toolbar = toolbar;
    for (const [id, action] of Object.entries(QUICK_ACTIONS)) {
      pageElement(id).addEventListener("click", () => requests.queueQuickAction(action));
    }
    this.#fullscreen.addEventListener("click", () => {
      // Keeps the focus here, so that Escape leaves full screen.
      visibility.keepKeyboard();
      void requests.toggleFullscreen();
    });
    const close = pageButton("close-window");
    close.addEventListener("click", async () => {
      close.disabled = true;
      close.disabled = await requests.closeWindow();
    });
    this.#moveHandle.addEventListener("keydown", (event) => {
      const direction = MOVE_KEYS.get(event.key);
      const hasModifier = event.altKey || event.ctrlKey || event.metaKey || event.shiftKey;
      if (!direction || hasModifier || !drawn.quickControlsAvailable) return;
      event.preventDefault();
      requests.queueQuickAction({ type: "move_window", direction });
    });
  }

  show({ locale, quickControls, model, ...source }: ProjectionOutputSnapshot): void {
    const copy = this.#copyFor(locale);
    this.#consoleHint.hidden = !quickControls.coversConsole;
    // During a show, the arrow keys run it.
    this.#moveHandle.title = quickControls.liveLocked ? copy.moveWindow : copy.moveHint;
    setText(this.#moveHint, this.#moveHandle.title);
    const { dimensions, percent } = describeProjectionCanvas(
      { width: source.sourceWidth, height: source.sourceHeight },
      // Device pixels, like the canvas.
      { width: innerWidth * devicePixelRatio, height: innerHeight * devicePixelRatio },
    );
    const canvas = `${copy.sourceCanvas}${colon(locale)} ${leftToRight(dimensions)}`;
    const scale = `${copy.outputScale}${colon(locale)} ${percent ?? "—"}`;
    setText(this.#canvasMetrics, `${canvas}\n${scale}\n${copy.scalingHint}`);
    setText(this.#fontSize, `${quickControls.fontSizePx}px`);
    this.#fontSize.title = `${quickControls.fontSizePx}px · ${canvas}`;
    this.#fontSizeAuto.ariaPressed = String(quickControls.fontSizeMode === "auto");
    const x = formatSignedPercent(model.visual.offsetXPercent);
    const y = formatSignedPercent(model.visual.offsetYPercent);
    setText(this.#positionReadout, fillText(copy.fineTuneReadout, { x, y }));
    this.#safeArea.ariaPressed = String(quickControls.safeAreaGuideActive);
    this.#transparent.ariaPressed = String(quickControls.transparent);
    this.#transparent.disabled = quickControls.liveLocked || !quickControls.canBeTransparent;
    this.#transparent.title = transparentTitle(quickControls, copy);
    this.#fullscreen.ariaPressed = String(quickControls.fullscreen);
  }

  #copyFor(locale: string): ToolbarCopy {
    const copy = toolbarCopy(locale);
    if (copy !== this.#labelled) labelToolbar(this.#toolbar, copy);
    this.#labelled = copy;
    return copy;
  }
}

function transparentTitle(
  { canBeTransparent, liveLocked }: ProjectionOutputSnapshot["quickControls"],
  copy: ToolbarCopy,
): string {
  if (!canBeTransparent) return copy.transparentUnsupported;
  return liveLocked ? copy.transparentLive : copy.transparentHint;
}
