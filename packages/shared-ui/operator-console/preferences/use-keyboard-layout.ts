import { useEffect, useState } from "react";

/** The character that each key types, by the key's code. */
export type KeyboardLayout = ReadonlyMap<string, string>;

type KeyboardNavigator = Navigator & {
  readonly keyboard?: { readonly getLayoutMap: () => Promise<KeyboardLayout> };
};

const NO_LAYOUT: KeyboardLayout = new Map();

/** Read each time that `isShown` turns true, since the user may have changed the layout meanwhile. */
export function useKeyboardLayout(isShown: boolean): KeyboardLayout {
  const [layout, setLayout] = useState(NO_LAYOUT);
  useEffect(() => {
    if (!isShown) return;
    (navigator as KeyboardNavigator).keyboard?.getLayoutMap().then(setLayout, () => undefined);
  }, [isShown]);
  return layout;
}
