/** A pointer that rests on the toolbar for longer has been left there, and the audience still looks at it. */
const LONGEST_REST_MS = 10_000;
/** A window that changes its size may lose the pointer for a moment. */
const POINTER_BACK_MS = 300;

/**
 * Whether somebody is using the toolbar. The engine can't be asked: `:hover` outlasts a finger that was lifted and a
 * window that has changed its size, and a button that was clicked keeps the focus, though nobody types into it.
 */
export class ToolbarUse {
  readonly #toolbar: HTMLElement;
  #pointerIsOn: "toolbar" | "picture" | null = null;
  #pointerBackTimer: ReturnType<typeof setTimeout> | undefined;
  /** The last control was reached with the Tab key. */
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
      if (key === "Tab") this.#isFocusByKeyboard = true;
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

  /** The control that the operator works from the keyboard. */
  get typedControl(): Element | null {
    const focused = document.activeElement;
    return this.#isFocusByKeyboard && this.#toolbar.contains(focused) ? focused : null;
  }

  get isInUse(): boolean {
    if (performance.now() - this.#lastUsedAt > LONGEST_REST_MS) return false;
    if (this.#pointerIsOn === "toolbar" || this.typedControl) return true;
    // The engine's colour chooser is a window of its own, on which the pointer is out of sight.
    if (document.activeElement instanceof HTMLInputElement) return true;
    const hasOpenMenu = this.#toolbar.querySelector('[aria-expanded="true"]') !== null;
    return this.#pointerIsOn === "picture" && hasOpenMenu;
  }
}
