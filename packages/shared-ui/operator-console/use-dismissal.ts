import { type RefObject, useEffect, useEffectEvent } from "react";

/**
 * Closes an open pop-over on Escape, on a press outside it, and when a dialog opens. `area` contains the pop-over and
 * its button. `secondTrigger` is another button that opens it.
 */
export function useDismissal(
  isOpen: boolean,
  area: RefObject<Element | null>,
  dismiss: () => void,
  secondTrigger?: RefObject<Element | null>,
): void {
  const onPointerDown = useEffectEvent(({ target }: PointerEvent) => {
    const isInside = [area, secondTrigger].some((part) => part?.current?.contains(target as Node | null));
    if (!isInside) dismiss();
  });
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (event.key === "Escape") dismiss();
  });
  // If it stayed open behind a dialog, it would block the show's shortcuts after the dialog is closed.
  const onFocus = useEffectEvent(({ target }: FocusEvent) => {
    const dialog = target instanceof Element ? target.closest("dialog") : null;
    if (dialog && !dialog.contains(area.current)) dismiss();
  });
  useEffect(() => {
    if (!isOpen) return;
    const listening = new AbortController();
    document.addEventListener("pointerdown", (event) => onPointerDown(event), listening);
    document.addEventListener("keydown", (event) => onKeyDown(event), listening);
    document.addEventListener("focusin", (event) => onFocus(event), listening);
    return () => listening.abort();
  }, [isOpen]);
}
