/**
 * Attribute for elements that need the keys themselves, such as the recording of a shortcut. The page's shortcuts
 * ignore them.
 */
export const SHORTCUT_IGNORE = { "data-operator-shortcut-ignore": "true" } as const;

/** Attribute for a dialog that is open while the show continues. The page's shortcuts keep working. */
export const SHORTCUT_PASS = { "data-operator-shortcut-pass": "true" } as const;

/** Controls that Space, Enter or an arrow key would press or change. Text fields are not among them, even read-only ones. */
const PRESSABLE = ":is(a, button, input:not([readonly]), select, summary):not(:read-write)";

/**
 * Prevents a mouse or a finger from focusing anything but a text field, because the next Space would press the control
 * instead of triggering a blackout. `home` gets the focus instead. Keyboard users keep the focus. Returns a function
 * that ends this.
 */
export function refusePointerFocus(home: HTMLElement): () => void {
  let isPointerEvent = false;
  const sendHome = (focused: EventTarget | null) => {
    if (!(focused instanceof HTMLElement) || !focused.matches(PRESSABLE)) return;
    const recordsShortcut = focused.parentElement?.closest('[data-operator-shortcut-ignore="true"]');
    if (!recordsShortcut) home.focus({ preventScroll: true });
  };
  const onPointer = ({ detail }: MouseEvent) => {
    // A keyboard or a screen reader has pressed the control.
    if (detail === 0) return;
    // The browser moves the focus after the last listener, but before any timer.
    isPointerEvent = true;
    setTimeout(() => {
      isPointerEvent = false;
    });
    // The pressed control may already have the focus, from the Tab key.
    sendHome(document.activeElement);
  };
  const listening = new AbortController();
  const inCapture = { capture: true, signal: listening.signal };
  document.addEventListener("mousedown", onPointer, inCapture);
  // A click on a label focuses its control.
  document.addEventListener("click", onPointer, inCapture);
  document.addEventListener("focusin", ({ target }) => isPointerEvent && sendHome(target), inCapture);
  return () => listening.abort();
}
