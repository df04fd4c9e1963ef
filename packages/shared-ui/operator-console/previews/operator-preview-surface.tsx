import type { ComponentProps } from "react";

type OperatorPreviewSurfaceProps = ComponentProps<"section"> & {
  /** Tells what the audience sees from what only the operator sees. */
  readonly tone: "live" | "pre_live";
};

export function OperatorPreviewSurface({ tone, children, ...attributes }: OperatorPreviewSurfaceProps) {
  return (
    <section className="lnq-operator-preview-surface" data-tone={tone} {...attributes}>
      {children}
    </section>
  );
}
