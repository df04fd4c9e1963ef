import { type ReactNode, useId } from "react";

type ProjectionSettingsActionButtonProps = {
  readonly children: ReactNode;
  /** Tooltip, which is also shown while the button is disabled. */
  readonly title?: string | undefined;
  readonly disabled?: boolean;
  readonly isPrimary?: boolean;
  /** If set, the button is a toggle with this state. */
  readonly isPressed?: boolean;
  readonly onClick: () => void;
};

export function ProjectionSettingsActionButton({
  children,
  title,
  disabled,
  isPrimary = false,
  isPressed,
  onClick,
}: ProjectionSettingsActionButtonProps) {
  const tooltipId = useId();
  return (
    <span className="action-button">
      <button
        type="button"
        className={isPrimary ? "button button--primary" : "button"}
        disabled={disabled}
        aria-pressed={isPressed}
        aria-describedby={title && tooltipId}
        onClick={onClick}
      >
        {children}
      </button>
      {title && (
        <span role="tooltip" id={tooltipId} className="action-button__tooltip">
          {title}
        </span>
      )}
    </span>
  );
}
