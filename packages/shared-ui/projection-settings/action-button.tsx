import { type ReactNode, useId } from "react";

type ProjectionSettingsActionButtonProps = {
  readonly children: ReactNode;
  /** Shown beside the button under the pointer and with the keyboard's focus, also while it is disabled. */
  readonly title?: string | undefined;
  readonly disabled?: boolean;
  readonly isPrimary?: boolean;
  /** Makes it a button that stays pressed. */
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
