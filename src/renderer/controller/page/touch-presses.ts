type Finger = {
  /** The control on which the finger came down. */
  readonly control: Element | null;
  /** True if the browser won't turn this touch into a click. */
  isUnclicked: boolean;
};

/** Taps on the same control within this time count as a double click. */
const DOUBLE_TAP_MS = 500;

/**
 * Presses a control when a finger is lifted over it. The browser sends no click if the touch lasts half a second, if
 * the finger moves slightly, or if another finger rests on the screen. Without this, a blackout could be missed.
 */
export function pressByTouch(): void {
  const fingers = new Map<number, Finger>();
  let lastClick: { readonly control: Element | null; readonly at: number } | null = null;
  let isPressed = false;

  const markUnclicked = ({ pointerId }: PointerEvent) => {
    const finger = fingers.get(pointerId);
    if (finger) finger.isUnclicked = true;
  };
  const lift = ({ pointerId, clientX, clientY, timeStamp }: PointerEvent) => {
    const finger = fingers.get(pointerId);
    fingers.delete(pointerId);
    isPressed = finger?.isUnclicked ?? false;
    const control = controlAt(document.elementFromPoint(clientX, clientY));
    if (!isPressed || control === null || control !== finger?.control) return;
    const isSecond = lastClick?.control === control && timeStamp - lastClick.at < DOUBLE_TAP_MS;
    const detail = isSecond ? 2 : 1;
    control.dispatchEvent(
      new MouseEvent("click", { bubbles: true, cancelable: true, view: window, clientX, clientY, detail }),
    );
  };

  const inCapture = { capture: true };
  addEventListener(
    "pointerdown",
    ({ pointerType, pointerId, target }) => {
      if (pointerType !== "touch") return;
      fingers.set(pointerId, { control: controlAt(target), isUnclicked: false });
      if (fingers.size > 1) for (const finger of fingers.values()) finger.isUnclicked = true;
    },
    inCapture,
  );
  // The browser turns a long touch into a context menu instead of a click.
  addEventListener("contextmenu", markUnclicked, inCapture);
  // The browser only reports a move once the finger has moved too far for a tap.
  addEventListener("pointermove", markUnclicked, inCapture);
  // The browser uses this touch to scroll the page.
  addEventListener("pointercancel", ({ pointerId }) => fingers.delete(pointerId), inCapture);
  addEventListener("pointerup", lift, inCapture);
  // Follows `pointerup`. Prevents the browser's own click, which would press the control twice.
  addEventListener("touchend", (event) => isPressed && event.preventDefault(), {
    ...inCapture,
    passive: false,
  });
  addEventListener(
    "click",
    ({ target, timeStamp }) => {
      lastClick = { control: controlAt(target), at: timeStamp };
    },
    inCapture,
  );
}

function controlAt(target: EventTarget | null): Element | null {
  return target instanceof Element ? target.closest("button, label, summary") : null;
}
