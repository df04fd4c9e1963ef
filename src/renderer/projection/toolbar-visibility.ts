import type { ProjectionBridge } from "../../common/contract/projection-bridge";
import type { DrawnSnapshot } from "./drawn-snapshot";
import { ToolbarUse } from "./toolbar-use";

/** Only the window's upper edge calls the toolbar: the pointer may cross the picture without covering it. */
const TOOLBAR_REVEAL_EDGE_PX = 40;
const HIDE_DELAY_MS = 2500;
const HIDE_RECHECK_MS = 1000;
const SHOWN = "projection-window-controls-visible";

/**
 * Shows the toolbar while the operator needs it, and then takes it out of the audience's sight. With it goes the
 * keyboard, which a click in this window has taken from the console.
 */
export class ToolbarVisibility {
  onHide: () => void = () => undefined;
  readonly #toolbar: HTMLElement;
  readonly #drawn: DrawnSnapshot;
  readonly #bridge: Pick<ProjectionBridge, "returnKeyboard">;
  readonly #use: ToolbarUse;
  #controlsHideTimer: ReturnType<typeof setTimeout> | undefined;
  #keepsKeyboard = false;
  #isIntroducing = false;

  constructor(toolbar: HTMLElement, drawn: DrawnSnapshot, bridge: Pick<ProjectionBridge, "returnKeyboard">) {
    this.#toolbar = toolbar;
    this.#drawn = drawn;
    this.#bridge = bridge;
    this.#use = new ToolbarUse(toolbar, () => this.#pointerLeft());
    document.addEventListener("pointermove", ({ clientY }) => {
      if (clientY > TOOLBAR_REVEAL_EDGE_PX && this.#isIntroducing) return;
      if (clientY > TOOLBAR_REVEAL_EDGE_PX && !this.#use.isInUse) this.hideWindowControls();
      else this.revealWindowControls();
    });
    toolbar.addEventListener("focusin", () => this.revealWindowControls());
    // The operator has gone back to the console, and nothing but the picture is to stay.
    addEventListener("blur", () => this.hideWindowControls());
    // A stray click on the picture takes the keyboard from the show.
    document.addEventListener("click", () => {
      if (!this.#isShown) this.returnToShow();
    });
  }

  /** The control that the operator works from the keyboard. */
  get typedControl(): Element | null {
    return this.#use.typedControl;
  }

  revealWindowControls(): void {
    if (!this.#drawn.quickControlsAvailable) return;
    document.documentElement.classList.add(SHOWN);
    this.#hideAfter(HIDE_DELAY_MS);
  }

  /** Shows a new window's toolbar for its usual time, wherever the pointer is. */
  introduce(): void {
    this.#isIntroducing = true;
    this.revealWindowControls();
  }

  hideWindowControls(): void {
    this.#isIntroducing = false;
    clearTimeout(this.#controlsHideTimer);
    // The button clicked last still has the focus, and that alone would keep the toolbar on the screen.
    const focused = document.activeElement;
    if (focused instanceof HTMLElement && this.#toolbar.contains(focused)) focused.blur();
    const wasShown = this.#isShown;
    document.documentElement.classList.remove(SHOWN);
    this.onHide();
    if (wasShown && !this.#keepsKeyboard) this.#bridge.returnKeyboard();
  }

  /** Until the pointer leaves the window or the operator runs the show. */
  keepKeyboard(): void {
    this.#keepsKeyboard = true;
  }

  /** The operator runs the show again. */
  returnToShow(): void {
    this.#keepsKeyboard = false;
    if (this.#isShown) this.hideWindowControls();
    else this.#bridge.returnKeyboard();
  }

  get #isShown(): boolean {
    return document.documentElement.classList.contains(SHOWN);
  }

  #pointerLeft(): void {
    if (this.#isShown) this.#hideAfter(HIDE_DELAY_MS);
    else if (this.#keepsKeyboard) this.returnToShow();
    this.#keepsKeyboard = false;
  }

  #hideAfter(delayMs: number): void {
    clearTimeout(this.#controlsHideTimer);
    this.#controlsHideTimer = setTimeout(() => {
      if (this.#use.isInUse) this.#hideAfter(HIDE_RECHECK_MS);
      else this.hideWindowControls();
    }, delayMs);
  }
}
