type Finger = {
  /** What it came down on. */
  readonly control: Element | null;
  /** The browser makes no click of this touch. */
  isUnclicked: boolean;
};

/** Taps on one control within this time are a double tap, as double clicks are. */
const DOUBLE_TAP_MS = 500;

/**
 * Presses a control when a finger is lifted over it. The browser makes no click of a touch that lasts for half a
 * second, that wavers, or that comes while another finger rests on the screen: a blackout would not happen.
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
    control.dispatchEvent(
      new MouseEvent("click", { bubbles: true, cancelable: true, view: window, detail: isSecond ? 2 : 1 }),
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
  // The browser takes a long touch for a wish for its menu.
  addEventListener("contextmenu", markUnclicked, inCapture);
  // It reports no move before the finger has gone too far for a tap.
  addEventListener("pointermove", markUnclicked, inCapture);
  // The touch scrolls the page.
  addEventListener("pointercancel", ({ pointerId }) => fingers.delete(pointerId), inCapture);
  addEventListener("pointerup", lift, inCapture);
  // Follows `pointerup`. Should the browser want to click after all, the control would be pressed twice.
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
