import { type ReactNode, useEffect, useEffectEvent, useId, useState } from "react";
import type { Choice } from "./editor-choices";

type FieldProps = { readonly label: string; readonly help?: string | undefined };

type ProjectionSettingsSelectFieldProps = FieldProps & {
  readonly value: string;
  readonly options: readonly Choice[];
  readonly onChange: (value: string) => void;
};

export function ProjectionSettingsSelectField({
  label,
  value,
  options,
  onChange,
}: ProjectionSettingsSelectFieldProps) {
  const id = useId();
  return (
    <div className="setting-field">
      <label htmlFor={id}>{label}</label>
      <select id={id} value={value} onChange={(event) => onChange(event.currentTarget.value)}>
        {options.map((option) => (
          <option key={option.value} value={option.value}>
            {option.label}
          </option>
        ))}
      </select>
    </div>
  );
}

type ProjectionSettingsChoiceGroupProps<Value extends string> = FieldProps & {
  readonly value: string;
  readonly options: readonly Choice<Value>[];
  /** For "Left" and "Right", which keep their order in right-to-left languages. */
  readonly areSides?: boolean;
  readonly onChange: (value: Value) => void;
};

export function ProjectionSettingsChoiceGroup<Value extends string>({
  label,
  help,
  value,
  options,
  areSides = false,
  onChange,
}: ProjectionSettingsChoiceGroupProps<Value>) {
  const helpId = useId();
  return (
    <fieldset className="setting-field" aria-describedby={help && helpId}>
      <legend>{label}</legend>
      <div className="setting-field__choices" dir={areSides ? "ltr" : undefined}>
        {options.map((option) => (
          <button
            key={option.value}
            type="button"
            className="button"
            aria-pressed={option.value === value}
            onClick={() => onChange(option.value)}
          >
            {option.label}
          </button>
        ))}
      </div>
      {help && (
        <p id={helpId} className="muted">
          {help}
        </p>
      )}
    </fieldset>
  );
}

const REST_MS = 1500;

type ProjectionSettingsTextFieldProps = FieldProps & {
  /** Accessible name, if the label alone is too short. */
  readonly name?: string;
  readonly value: string;
  readonly isNumber?: boolean;
  readonly isDisabled?: boolean;
  /** Called with every change of the text. */
  readonly onType?: (text: string) => void;
  /** Called when the operator leaves the field after a change, or presses Enter. */
  readonly onLeave?: (text: string) => void;
  /** Called when the operator pauses typing without leaving the field. */
  readonly onRest?: (text: string) => void;
  readonly before?: ReactNode;
  /** Shown after the field, on the same line. */
  readonly children?: ReactNode;
};

/** Text field that keeps the typed text until it is left, because an unfinished text isn't a valid value yet. */
export function ProjectionSettingsTextField({
  label,
  name,
  help,
  value,
  isNumber = false,
  isDisabled = false,
  onType,
  onLeave,
  onRest,
  before,
  children,
}: ProjectionSettingsTextFieldProps) {
  const id = useId();
  const [typed, setTyped] = useState<string | null>(null);
  const rest = useEffectEvent((text: string) => onRest?.(text));
  useEffect(() => {
    if (typed === null) return;
    const timer = setTimeout(() => rest(typed), REST_MS);
    return () => clearTimeout(timer);
  }, [typed]);
  const leave = () => {
    if (typed !== null) onLeave?.(typed);
    setTyped(null);
  };
  return (
    <div className="setting-field">
      <label htmlFor={id}>{label}</label>
      <div
        className="setting-field__line"
        onPointerDown={({ target }) => {
          // The button sets its own value, which must not be overwritten when the field loses the focus.
          if (target instanceof HTMLButtonElement) setTyped(null);
        }}
      >
        {before}
        <input
          id={id}
          type="text"
          inputMode={isNumber ? "numeric" : undefined}
          value={typed ?? value}
          disabled={isDisabled}
          aria-label={name}
          aria-describedby={help && `${id}-help`}
          onChange={({ currentTarget }) => {
            setTyped(currentTarget.value);
            onType?.(currentTarget.value);
          }}
          onKeyDown={({ key, nativeEvent }) => {
            // During a composition, Enter only confirms the characters.
            if (key === "Enter" && !nativeEvent.isComposing) leave();
          }}
          onBlur={leave}
        />
        {children}
      </div>
      {help && (
        <p id={`${id}-help`} className="muted">
          {help}
        </p>
      )}
    </div>
  );
}
