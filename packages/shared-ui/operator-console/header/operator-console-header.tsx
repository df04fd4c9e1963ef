/*
 * Arranges the console's header from parts that the caller supplies: the optional navigation and
 * the identity share the first block, and the actions get a row of their own.
 */
import type { ComponentProps, ReactNode } from "react";

type OperatorConsoleHeaderProps = ComponentProps<"header"> & {
  readonly navigation?: ReactNode;
  readonly identity: ReactNode;
  readonly actions: ReactNode;
};

/** Header of the console: the operator, the show, and the controls for the whole show. */
export function OperatorConsoleHeader({
  navigation,
  identity,
  actions,
  className = "",
  ...attributes
}: OperatorConsoleHeaderProps) {
  // `className` is taken out of the props above, so the spread attributes can't replace the
  // combined class name.
  return (
    <header className={`lnq-operator-console-header ${className}`.trim()} {...attributes}>
      <div className="lnq-operator-console-header__primary">
        {navigation && <nav className="lnq-operator-console-header__navigation">{navigation}</nav>}
        {identity}
      </div>
      <div className="lnq-operator-console-header__actions">
        <div className="lnq-operator-console-header__action-row">{actions}</div>
      </div>
    </header>
  );
}
