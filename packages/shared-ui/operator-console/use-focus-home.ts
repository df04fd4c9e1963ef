import { type RefObject, useLayoutEffect } from "react";
import { keepFocusAtHome } from "./focus-home";

/** Keeps the focus at `home` while the surface is shown and nothing else has the focus. */
export function useFocusHome(home: RefObject<HTMLElement | null>, isShown: boolean): void {
  useLayoutEffect(() => {
    if (isShown && home.current) return keepFocusAtHome(home.current);
  }, [home, isShown]);
}
