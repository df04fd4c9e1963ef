/*
 * Renders a footer with three areas, filled with the utility, transport and status content that
 * the caller passes in. The utility and status content each get a PartBoundary of their own, and
 * the remaining footer attributes go straight to the element.
 */
import type { ComponentProps, ReactNode } from "react";
import { PartBoundary } from "../part-boundary";

type OperatorConsoleFooterProps = ComponentProps<"footer"> & {
  readonly utility: ReactNode;
  readonly transport: ReactNode;
  readonly status: ReactNode;
  /** Keeps the footer at the bottom of the window if the window is wide enough. */
  readonly fixed?: boolean;
};

export function OperatorConsoleFooter({
  utility,
  transport,
  status,
  fixed = false,
  className = "",
  ...attributes
}: OperatorConsoleFooterProps) {
  // Without a className this ends in a space, which is trimmed where the class is set.
  const classes = `lnq-operator-console-footer${fixed ? " lnq-operator-console-footer--fixed" : ""} ${className}`;
  return (
    <footer className={classes.trim()} {...attributes}>
      <div className="lnq-operator-console-footer__utility">
        <PartBoundary>{utility}</PartBoundary>
      </div>
      <div className="lnq-operator-console-footer__transport">{transport}</div>
      <div className="lnq-operator-console-footer__status">
        <PartBoundary>{status}</PartBoundary>
      </div>
    </footer>
  );
}
