/*
 * Wraps its children in a span that exposes the tone as `data-tone`.
 */
import type { ReactNode } from "react";
import type { PillTone } from "./placement";

export function Pill({ tone, children }: { readonly tone: PillTone; readonly children: ReactNode }) {
  return (
    <span className="qlab-pill" data-tone={tone}>
      {children}
    </span>
  );
}
