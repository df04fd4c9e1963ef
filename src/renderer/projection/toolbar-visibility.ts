import type { ProjectionBridge } from "../../common/contract/projection-bridge";
import type { DrawnSnapshot } from "./drawn-snapshot";

/** Only the window's upper edge calls the toolbar: the pointer may cross the picture without covering it. */
const TOOLBAR_REVEAL_EDGE_PX = 40;
const HIDE_DELAY_MS = 2500;
const HIDE_RECHECK_MS = 1000;
/** A pointer that rests on the toolbar for longer has been left there, and the audience still looks at it. */
const LONGEST_REST_MS = 10_000;
const SHOWN = "projection-window-controls-visible";

/** Shows the toolbar while the operator needs it, and then takes it out of the audience's sight. */
export class ToolbarVisibility {
  onHide: () => void = () => undefined;
  readonly #toolbar: HTMLElement;
  readonly #drawn: DrawnSnapshot;
  readonly #bridge: Pick<ProjectionBridge, "returnKeyboard">;
  /** Own knowledge, since `:hover` outlasts a finger that was lifted and a window that has changed its size. */
  #pointerIsOn: "toolbar" | "picture" | null = null;
  #lastUsedAt = Number.NEGATIVE_INFINITY;
  #controlsHideTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(toolbar: HTMLElement, drawn: DrawnSnapshot, bridge: Pick<ProjectionBridge, "returnKeyboard">) {
    this.#toolbar = toolbar;
    this.#drawn = drawn;
    this.#bridge = bridge;
    for (const name of ["pointermove", "pointerdown", "keydown", "input"]) {
      const used = () => {
        this.#lastUsedAt = performance.now();
      };
      addEventListener(name, used, { capture: true });
    }
    document.addEventListener("pointermove", ({ clientY, target }) => {
      this.#pointerIsOn = toolbar.contains(target as Node) ? "toolbar" : "picture";
      if (clientY > TOOLBAR_REVEAL_EDGE_PX && !this.#isInUse()) this.hideWindowControls();
      else this.revealWindowControls();
    });
    document.documentElement.addEventListener("pointerleave", () => {
      this.#pointerIsOn = null;
      if (this.#isShown) this.#hideAfter(HIDE_DELAY_MS);
    });
    addEventListener("resize", () => {
      this.#pointerIsOn = null;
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
    this.onHide();
    if (wasShown) this.#bridge.returnKeyboard();
  }

  /** The operator runs the show again. */
  returnToShow(): void {
    if (this.#isShown) this.hideWindowControls();
    else this.#bridge.returnKeyboard();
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
    if (performance.now() - this.#lastUsedAt > LONGEST_REST_MS) return false;
    const has = (selector: string) => this.#toolbar.querySelector(selector) !== null;
    // The engine's colour chooser is a window of its own, on which the pointer is out of sight.
    if (this.#pointerIsOn === "toolbar" || has(":focus-visible, input:focus")) return true;
    return this.#pointerIsOn === "picture" && has('[aria-expanded="true"]');
  }
}
