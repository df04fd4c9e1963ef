import { useEffect, useState } from "react";

/** Maps each key's code to the character that it types. */
export type KeyboardLayout = ReadonlyMap<string, string>;

type KeyboardNavigator = Navigator & {
  readonly keyboard?: { readonly getLayoutMap: () => Promise<KeyboardLayout> };
};

const NO_LAYOUT: KeyboardLayout = new Map();

/** Reads the layout each time `isShown` becomes true, since the user may have changed it. */
export function useKeyboardLayout(isShown: boolean): KeyboardLayout {
  const [layout, setLayout] = useState(NO_LAYOUT);
  useEffect(() => {
    if (!isShown) return;
    (navigator as KeyboardNavigator).keyboard?.getLayoutMap().then(setLayout, () => undefined);
  }, [isShown]);
  return layout;
}
