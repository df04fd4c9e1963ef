/** A pointer that rests on the toolbar for longer than this counts as abandoned, and the toolbar is hidden. */
const MAX_REST_MS = 10_000;
/** A resize can briefly report that the pointer has left the window. */
const POINTER_BACK_MS = 300;

/** The operator may click the move handle and then press its arrow keys. */
export function isMoveHandleFocused(): boolean {
  return document.activeElement?.id === "projection-window-drag";
}

/**
 * Detects whether somebody is using the toolbar. CSS states don't show it: `:hover` stays after a finger is lifted or
 * the window is resized, and a clicked button keeps the focus though nobody is typing.
 */
export class ToolbarUse {
  readonly #toolbar: HTMLElement;
  #pointerIsOn: "toolbar" | "picture" | null = null;
  #pointerBackTimer: ReturnType<typeof setTimeout> | undefined;
  /** Whether the focused control was reached with the Tab key, or is the move handle and its arrow keys are in use. */
  #isFocusByKeyboard = false;
  #lastUsedAt = Number.NEGATIVE_INFINITY;

  constructor(toolbar: HTMLElement, onPointerLeft: () => void) {
    this.#toolbar = toolbar;
    const listen = <Name extends keyof WindowEventMap>(
      name: Name,
      note: (event: WindowEventMap[Name]) => void = () => undefined,
    ) => {
      const used = (event: WindowEventMap[Name]) => {
        this.#lastUsedAt = performance.now();
        note(event);
      };
      addEventListener(name, used, { capture: true });
    };
    listen("input");
    listen("keydown", ({ key }) => {
      if (key === "Tab" || (key.startsWith("Arrow") && isMoveHandleFocused())) this.#isFocusByKeyboard = true;
    });
    listen("pointerdown", () => {
      this.#isFocusByKeyboard = false;
    });
    listen("pointermove", ({ target }) => {
      clearTimeout(this.#pointerBackTimer);
      this.#pointerIsOn = toolbar.contains(target as Node) ? "toolbar" : "picture";
    });
    document.documentElement.addEventListener("pointerleave", () => {
      this.#pointerIsOn = null;
      clearTimeout(this.#pointerBackTimer);
      this.#pointerBackTimer = setTimeout(onPointerLeft, POINTER_BACK_MS);
    });
    addEventListener("resize", () => {
      this.#pointerIsOn = null;
    });
  }

  /** The toolbar control that the operator is using with the keyboard. */
  get keyboardControl(): Element | null {
    const focused = document.activeElement;
    return this.#isFocusByKeyboard && this.#toolbar.contains(focused) ? focused : null;
  }

  get isInUse(): boolean {
    if (performance.now() - this.#lastUsedAt > MAX_REST_MS) return false;
    if (this.#pointerIsOn === "toolbar" || this.keyboardControl) return true;
    // The engine's colour chooser is a separate window, in which this page can't follow the pointer.
    if (document.activeElement instanceof HTMLInputElement) return true;
    const hasOpenMenu = this.#toolbar.querySelector('[aria-expanded="true"]') !== null;
    return this.#pointerIsOn === "picture" && hasOpenMenu;
  }
}
