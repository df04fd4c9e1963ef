import { type ComponentProps, type RefObject, useLayoutEffect, useRef } from "react";

type FloatingPanelProps = ComponentProps<"div"> & {
  /** The style sheet positions the panel relative to this element. */
  readonly anchor: RefObject<Element | null>;
};

/**
 * A panel in the browser's top layer, where no other element clips or covers it. Inside the dimmed parts of the
 * console, a panel with a fixed position would be placed relative to them instead of the window.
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
