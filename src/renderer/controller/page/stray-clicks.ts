/**
 * Drops presses that the operator didn't intend. The first click of a double click can scroll the cues or change the
 * page, and the second one would press whatever is under the pointer by then: another cue, or End Show. A held Enter
 * would press the focused button again and again: the blackout would flicker, or the cues would run ahead of the
 * actors.
 */
export function dropStrayClicks(): void {
  let pressed: Element | null = null;
  addEventListener(
    "click",
    (event) => {
      if (!(event.target instanceof Element)) return;
      const control = event.target.closest("button, label") ?? event.target;
      if (event.detail <= 1) pressed = control;
      else if (control !== pressed) drop(event);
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

function drop(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}
