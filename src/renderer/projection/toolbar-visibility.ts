import type { ProjectionBridge } from "../../common/contract/projection-bridge";
import type { DrawnSnapshot } from "./drawn-snapshot";

/** Only the window's upper edge calls the toolbar: the pointer may cross the picture without covering it. */
const TOOLBAR_REVEAL_EDGE_PX = 40;
const HIDE_DELAY_MS = 2500;
const HIDE_RECHECK_MS = 1000;
const SHOWN = "projection-window-controls-visible";

/** Shows the toolbar while the operator needs it, and then takes it out of the audience's sight. */
export class ToolbarVisibility {
  readonly #toolbar: HTMLElement;
  readonly #drawn: DrawnSnapshot;
  readonly #bridge: Pick<ProjectionBridge, "returnKeyboard">;
  #controlsHideTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(toolbar: HTMLElement, drawn: DrawnSnapshot, bridge: Pick<ProjectionBridge, "returnKeyboard">) {
    this.#toolbar = toolbar;
    this.#drawn = drawn;
    this.#bridge = bridge;
    document.addEventListener("pointermove", ({ clientY }) => {
      if (clientY > TOOLBAR_REVEAL_EDGE_PX && !this.#isInUse()) this.hideWindowControls();
      else this.revealWindowControls();
    });
    toolbar.addEventListener("focusin", () => this.revealWindowControls());
    // The operator has gone back to the console, and nothing but the picture is to stay.
    addEventListener("blur", () => this.hideWindowControls());
    // A stray click on the picture takes the keyboard from the show.
    document.addEventListener("click", () => {
      if (!this.#isShown) this.#bridge.returnKeyboard();
    });
  }

  revealWindowControls(): void {
    if (!this.#drawn.quickControlsAvailable) return;
    document.documentElement.classList.add(SHOWN);
    this.#hideAfter(HIDE_DELAY_MS);
  }

  hideWindowControls(): void {
    clearTimeout(this.#controlsHideTimer);
    // The button clicked last still has the focus, and that alone would keep the toolbar on the screen.
    const focused = document.activeElement;
    if (focused instanceof HTMLElement && this.#toolbar.contains(focused)) focused.blur();
    const wasShown = this.#isShown;
    document.documentElement.classList.remove(SHOWN);
    if (wasShown && document.hasFocus()) this.#bridge.returnKeyboard();
  }

  get #isShown(): boolean {
    return document.documentElement.classList.contains(SHOWN);
  }

  #hideAfter(delayMs: number): void {
    clearTimeout(this.#controlsHideTimer);
    this.#controlsHideTimer = setTimeout(() => {
      if (this.#isInUse()) this.#hideAfter(HIDE_RECHECK_MS);
      else this.hideWindowControls();
    }, delayMs);
  }

  #isInUse(): boolean {
    return (
      this.#toolbar.matches(":hover") ||
      this.#toolbar.querySelector(':focus-visible, [aria-expanded="true"]') !== null
    );
  }
}
