/**
 * Longest time between the clicks of a slow double click. A later click is intended: an operator can step through the
 * show by clicking below the current cue, where the next one arrives each time.
 */
const SLOW_DOUBLE_CLICK_MS = 1100;

/** px, less than half a row. The two taps of a finger can be this far apart. */
const SAME_PLACE = 20;

type Press = { readonly control: Element; readonly event: MouseEvent };

/**
 * Drops presses that the operator didn't intend. The first click of a double click can scroll the cues or change the
 * page, and the second one would press whatever is under the pointer by then: another cue, or End Show. A held Enter
 * would press the focused button again and again: the blackout would flicker, or the cues would run ahead of the
 * actors.
 */
export function dropStrayClicks(): void {
  let pressed: Press | null = null;
  addEventListener(
    "click",
    (event) => {
      if (!(event.target instanceof Element)) return;
      const control = controlAt(event.target);
      const isStray =
        event.detail > 1 || (pressed !== null && hasScrolledHere(control, event, pressed.event));
      if (isStray && control !== pressed?.control) drop(event);
      else if (event.detail <= 1) pressed = { control, event };
    },
    true,
  );
  // When a click opens a dialog with a password field, the next press must not take the focus from that field.
  addEventListener(
    "mousedown",
    (event) => {
      if (!(event.target instanceof Element)) return;
      const isStray = event.detail > 1 && controlAt(event.target) !== pressed?.control;
      // On a slow computer, operators click again until the dialog opens. The last press is beside its content then.
      if (isStray || event.target.matches("dialog, dialog > form")) event.preventDefault();
    },
    true,
  );
  addEventListener(
    "keydown",
    (event) => {
      if (!event.repeat || !(event.target instanceof Element)) return;
      // In a text field, a held space types spaces.
      const presses = event.key === "Enter" || (event.key === " " && event.target.closest("button"));
      if (presses) drop(event);
    },
    true,
  );
}

function controlAt(target: Element): Element {
  return target.closest("button, label") ?? target;
}

/** Whether the last click may have scrolled this cue to where the pointer still is. */
function hasScrolledHere(control: Element, click: MouseEvent, last: MouseEvent): boolean {
  const isCue = control.matches("[data-sequence]");
  // The browser reports a click count of 0, and no position, for a key press.
  if (!isCue || click.detail === 0 || click.timeStamp - last.timeStamp > SLOW_DOUBLE_CLICK_MS) return false;
  return Math.hypot(click.clientX - last.clientX, click.clientY - last.clientY) < SAME_PLACE;
}

function drop(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}
