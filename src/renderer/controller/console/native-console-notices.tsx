import { useLayoutEffect, useRef } from "react";

/** Ids of the page's notices, in the order in which the console shows them. */
const PAGE_NOTICES = [
  "#package-window-warning",
  "#native-console-notice-storage > .console-failures",
  "#action-error",
  "#cloud-end-warning",
  "#retry-end-show",
];

/**
 * Moves the page's notices into the console while it is shown. The elements are moved, not copied, so they keep their
 * state.
 */
export function NativeConsoleNotices({ active }: { readonly active: boolean }) {
  const container = useRef<HTMLDivElement>(null);

  useLayoutEffect(() => {
    if (!active || !container.current) return;
    const moved = PAGE_NOTICES.flatMap((selector) => {
      const notice = document.querySelector(selector);
      if (!notice?.parentNode || container.current?.contains(notice)) return [];
      const place = document.createComment(`native-console-notice:${selector}`);
      notice.replaceWith(place);
      container.current?.append(notice);
      return [{ notice, place }];
    });
    return () => {
      for (const { notice, place } of moved) if (place.isConnected) place.replaceWith(notice);
    };
  }, [active]);

  return <div ref={container} data-native-console-notices="" />;
}
