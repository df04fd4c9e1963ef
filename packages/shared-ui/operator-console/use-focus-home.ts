import { type RefObject, useLayoutEffect } from "react";
import { keepFocusAtHome } from "./focus-home";
import { refusePointerFocus } from "./pointer-focus";

/** Keeps the focus at `home` while the surface is shown, except in text fields and for keyboard users. */
export function useFocusHome(home: RefObject<HTMLElement | null>, isShown: boolean): void {
  useLayoutEffect(() => {
    if (!isShown || !home.current) return;
    const endings = [keepFocusAtHome(home.current), refusePointerFocus(home.current)];
    return () => {
      for (const end of endings) end();
    };
  }, [home, isShown]);
}
