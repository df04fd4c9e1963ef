/*
 * Offers the choice between phone and projection previews, followed by the controls of the
 * selected mode. The toolbar keeps no state: a click reports the mode, and the pressed button
 * changes once the parent passes the new one.
 */
import type { ReactNode } from "react";
import type { OperatorPreviewMode, OperatorPreviewPanelModel } from "../console-records";

type OperatorPreviewModeToolbarProps = {
  readonly copy: OperatorPreviewPanelModel["copy"];
  readonly mode: OperatorPreviewMode;
  /**
   * Also called when the mode that is already selected is clicked.
   */
  readonly onModeChange: (mode: OperatorPreviewMode) => void;
  /** Controls of the selected mode. */
  readonly children?: ReactNode;
};

const TOOLBAR = "lnq-operator-preview-toolbar";

export function OperatorPreviewModeToolbar({
  copy,
  mode,
  onModeChange,
  children,
}: OperatorPreviewModeToolbarProps) {
  // The label is the visible text, the name is what screen readers say. "as const" keeps each
  // value a literal, so it can be passed on as a mode.
  const modes = [
    { value: "mobile", label: copy.mobileMode, name: copy.mobilePreviewAria },
    { value: "projection", label: copy.projectionMode, name: copy.projectionPreviewAria },
  ] as const;
  return (
    <div className={TOOLBAR}>
      <div className={`${TOOLBAR}__group`}>
        {copy.previewLabel}
        <div className={`${TOOLBAR}__modes`}>
          {modes.map(({ value, label, name }) => (
            <button
              key={value}
              type="button"
              aria-label={name}
              aria-pressed={value === mode}
              onClick={() => onModeChange(value)}
            >
              {label}
            </button>
          ))}
        </div>
      </div>
      {children && (
        <>
          <ToolbarDivider />
          <div className={`${TOOLBAR}__group`}>{children}</div>
        </>
      )}
    </div>
  );
}

export function ToolbarDivider() {
  return <span className={`${TOOLBAR}__divider`} />;
}
