import type { ComponentProps } from "react";

type OperatorPreviewSurfaceProps = ComponentProps<"section"> & {
  /** Whether the audience sees the previewed pictures ("live") or only the operator does ("pre_live"). */
  readonly tone: "live" | "pre_live";
};

export function OperatorPreviewSurface({ tone, children, ...attributes }: OperatorPreviewSurfaceProps) {
  return (
    <section className="lnq-operator-preview-surface" data-tone={tone} {...attributes}>
      {children}
    </section>
  );
}
