/**
 * One gesture acts once.
 *
 * A double click is one gesture. Where its first click scrolls the cues or turns the page, the second one falls on
 * what has come under the pointer meanwhile: another cue, or the end of the show. Nobody has aimed at that.
 *
 * A key that is held down is one gesture, too. The browser would press the focused button again with every repeat of
 * Enter: a blackout would flicker, and the cues would run ahead of the actors.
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
      // In a text field, a space that is held down is text.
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
