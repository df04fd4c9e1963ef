/*
 * Shows phone previews in a grid that shrinks to the space it gets. The natural size follows from
 * the orientation and the number of phones, an effect compares it with the measured area, and the
 * resulting scale reaches the style sheet through custom properties.
 */
import { type ReactNode, useLayoutEffect, useRef, useState } from "react";
import type { OperatorPhoneOrientation } from "../console-records";
import { customProperties } from "../custom-properties";
import { GRID_GAP, naturalGridSize, phoneGridScale, shownPhoneCount } from "./phone-grid-size";

type OperatorMobilePreviewGridProps = {
  readonly orientation: OperatorPhoneOrientation;
  readonly screenCount: number;
  readonly children: ReactNode;
};

/** Scales all phones down together until they fit. Each is laid out at full size, so lines break as on a real phone. */
export function OperatorMobilePreviewGrid({
  orientation,
  screenCount,
  children,
}: OperatorMobilePreviewGridProps) {
  const root = useRef<HTMLDivElement>(null);
  const [scale, setScale] = useState(1);
  const count = shownPhoneCount(screenCount);
  // The effect below calculates this size again instead of using it, so that it depends only on
  // the orientation and the count.
  const natural = naturalGridSize(orientation, count);

  // A layout effect sets the scale before the browser paints, so the phones don't flash at full
  // size first. It runs again when the orientation or count changes, because the natural size
  // changes without a resize of the area.
  useLayoutEffect(() => {
    const area = root.current;
    if (!area) return;
    const measure = () =>
      setScale(
        phoneGridScale(naturalGridSize(orientation, count), {
          width: area.clientWidth,
          height: area.clientHeight,
        }),
      );
    measure();
    // Follows later size changes of the area, such as a resized window, until the cleanup
    // disconnects it.
    const observer = new ResizeObserver(measure);
    observer.observe(area);
    return () => observer.disconnect();
  }, [orientation, count]);

  return (
    <div
      ref={root}
      className="lnq-operator-mobile-preview"
      data-orientation={orientation}
      data-screen-count={count}
      style={customProperties({
        "--phones-width": `${natural.width}px`,
        "--phones-height": `${natural.height}px`,
        "--phones-gap": `${GRID_GAP}px`,
        "--phones-scale": scale,
      })}
    >
      <div className="lnq-operator-mobile-preview__scale">
        <div className="lnq-operator-mobile-preview__grid">{children}</div>
      </div>
    </div>
  );
}

type OperatorMobilePreviewItemProps = {
  /** Index of the phone. */
  readonly index: number;
  readonly children: ReactNode;
};

export function OperatorMobilePreviewItem({ index, children }: OperatorMobilePreviewItemProps) {
  return (
    <div className="lnq-operator-mobile-preview__item" data-primary={index === 0}>
      {children}
    </div>
  );
}
