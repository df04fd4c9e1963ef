import type { ProjectionBridge } from "../../common/contract/projection-bridge";
import type { DrawnSnapshot } from "./drawn-snapshot";
import { ToolbarUse } from "./toolbar-use";

/** Only the upper edge of the window reveals the toolbar, so the pointer can cross the picture without covering it. */
const TOOLBAR_REVEAL_EDGE_PX = 40;
const HIDE_DELAY_MS = 2500;
const HIDE_RECHECK_MS = 1000;
const SHOWN = "projection-window-controls-visible";

/**
 * Shows the toolbar while the operator needs it, then hides it from the audience. Hiding it also returns the keyboard
 * focus to the console, which lost it when the operator clicked in this window.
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
    // The operator has switched to another window, so only the picture may stay visible.
    addEventListener("blur", () => this.hideWindowControls());
    // A stray click on the picture takes the keyboard focus from the console. Return it, so that the show's keys work.
    document.addEventListener("click", () => {
      if (!this.#isShown) this.returnToShow();
    });
  }

  /** The toolbar control that the operator is using with the keyboard. */
  get keyboardControl(): Element | null {
    return this.#use.keyboardControl;
  }

  revealWindowControls(): void {
    if (!this.#drawn.quickControlsAvailable) return;
    document.documentElement.classList.add(SHOWN);
    this.#hideAfter(HIDE_DELAY_MS);
  }

  /** Shows the toolbar of a new window for the usual time, wherever the pointer is. */
  introduce(): void {
    this.#isIntroducing = true;
    this.revealWindowControls();
  }

  hideWindowControls(): void {
    this.#isIntroducing = false;
    clearTimeout(this.#controlsHideTimer);
    // The last clicked button still has the focus, which alone would keep the toolbar visible.
    const focused = document.activeElement;
    if (focused instanceof HTMLElement && this.#toolbar.contains(focused)) focused.blur();
    const wasShown = this.#isShown;
    document.documentElement.classList.remove(SHOWN);
    this.onHide();
    if (wasShown && !this.#keepsKeyboard) this.#bridge.returnKeyboard();
  }

  /** Keeps the keyboard focus in this window until the pointer leaves it or `returnToShow` is called. */
  keepKeyboard(): void {
    this.#keepsKeyboard = true;
  }

  /** Hides the toolbar and returns the keyboard focus to the console. */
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
