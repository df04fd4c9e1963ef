import { type RefObject, useEffect, useEffectEvent } from "react";

/** Closes an open pop-over on Escape and on a press outside `area`, which holds its trigger too. */
export function useDismissal(isOpen: boolean, area: RefObject<Element | null>, dismiss: () => void): void {
  const onPointerDown = useEffectEvent((event: PointerEvent) => {
    if (event.target instanceof Node && !area.current?.contains(event.target)) dismiss();
  });
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (event.key === "Escape") dismiss();
  });
  useEffect(() => {
    if (!isOpen) return;
    const listening = new AbortController();
    document.addEventListener("pointerdown", (event) => onPointerDown(event), listening);
    document.addEventListener("keydown", (event) => onKeyDown(event), listening);
    return () => listening.abort();
  }, [isOpen]);
}
