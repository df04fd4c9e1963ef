/*
 * Renders a controlled checkbox inside a label, so that a click on the icon or the text toggles it
 * too. It stores no state: a click reports the wanted value through onChange, and the box follows
 * once the caller passes a new checked.
 */
import type { ComponentProps, ReactNode } from "react";

type OperatorConsoleToggleProps = Omit<ComponentProps<"label">, "onChange"> & {
  readonly checked: boolean;
  readonly disabled?: boolean;
  readonly label: string;
  readonly icon?: ReactNode;
  /**
   * Receives the new value instead of an event, so the label's own onChange is omitted from the
   * props above.
   */
  readonly onChange: (checked: boolean) => void;
};

const TOGGLE = "lnq-operator-console-toggle";

/** A checkbox with a small label below it. */
export function OperatorConsoleToggle({
  checked,
  disabled = false,
  label,
  icon,
  onChange,
  title = label,
  className,
  ...attributes
}: OperatorConsoleToggleProps) {
  const classes = [TOGGLE, `${TOGGLE}--compact`];
  if (checked) classes.push(`${TOGGLE}--checked`);
  if (disabled) classes.push(`${TOGGLE}--disabled`);
  if (className) classes.push(className);
  return (
    <label className={classes.join(" ")} title={title} {...attributes}>
      <input
        type="checkbox"
        aria-label={label}
        checked={checked}
        disabled={disabled}
        onChange={(event) => onChange(event.currentTarget.checked)}
      />
      {icon}
      <span>{label}</span>
    </label>
  );
}
