import { type ComponentProps, type RefObject, useLayoutEffect, useRef } from "react";

type FloatingPanelProps = ComponentProps<"div"> & {
  /** What the panel belongs to. The sheet places the panel by the edges of this element. */
  readonly anchor: RefObject<Element | null>;
};

/**
 * A panel in the page's top layer. There, no ancestor clips it, covers it or moves it: a fixed panel inside the
 * dimmed parts of the console would be placed by them and not by the window.
 */
export function FloatingPanel({ anchor, className = "", ...attributes }: FloatingPanelProps) {
  const panel = useRef<HTMLDivElement>(null);

  useLayoutEffect(() => panel.current?.showPopover(), []);

  useLayoutEffect(() => {
    const place = () => {
      const edges = anchor.current?.getBoundingClientRect();
      for (const edge of ["top", "right", "bottom", "left"] as const) {
        panel.current?.style.setProperty(`--anchor-${edge}`, `${edges?.[edge] ?? 0}px`);
      }
    };
    place();
    const listening = new AbortController();
    window.addEventListener("resize", place, listening);
    window.addEventListener("scroll", place, listening);
    return () => listening.abort();
  });

  return (
    <div
      ref={panel}
      popover="manual"
      className={`lnq-operator-floating-panel ${className}`.trim()}
      {...attributes}
    />
  );
}
