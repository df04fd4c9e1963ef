import { type RefObject, useLayoutEffect, useRef, useState } from "react";
import { containOperatorPreviewAspectRatio } from "./output-preview-layout";

type FrameSize = ReturnType<typeof containOperatorPreviewAspectRatio>;

/** Calculates the largest size of a frame that fits its slot. The size is null until the slot has been laid out. */
export function useContainedFrameSize(
  aspectRatio: number,
): readonly [RefObject<HTMLDivElement | null>, FrameSize | null] {
  const slot = useRef<HTMLDivElement>(null);
  const [size, setSize] = useState<FrameSize | null>(null);

  useLayoutEffect(() => {
    const area = slot.current;
    if (!area) return;
    const measure = () => {
      // `clientWidth` ignores CSS transforms, which scale the frame together with its surroundings.
      const { clientWidth: width, clientHeight: height } = area;
      // The console is hidden. Keep the last size until the observer reports a new one.
      if (width <= 1 || height <= 1) return;
      const next = containOperatorPreviewAspectRatio(width, height, aspectRatio);
      setSize((shown) => (shown && isSameSize(shown, next) ? shown : next));
    };
    setSize(null);
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(area);
    return () => observer.disconnect();
  }, [aspectRatio]);

  return [slot, size];
}

function isSameSize(one: FrameSize, other: FrameSize): boolean {
  return Math.abs(one.width - other.width) < 0.01 && Math.abs(one.height - other.height) < 0.01;
}
