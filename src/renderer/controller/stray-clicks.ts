/**
 * A double click is one gesture. Where its first click scrolls the cues or turns the page, the second one falls on
 * what has come under the pointer meanwhile: another cue, or the end of the show. Nobody has aimed at that.
 */
export function dropStrayClicks(): void {
  let pressed: Element | null = null;
  addEventListener(
    "click",
    (event) => {
      if (!(event.target instanceof Element)) return;
      const control = event.target.closest("button, label") ?? event.target;
      if (event.detail <= 1) pressed = control;
      else if (control !== pressed) {
        event.preventDefault();
        event.stopImmediatePropagation();
      }
    },
    true,
  );
}
