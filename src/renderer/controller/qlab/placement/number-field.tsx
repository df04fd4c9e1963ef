import { useState } from "react";

type NumberFieldProps = {
  readonly label: string;
  readonly value: number;
  readonly min: number;
  readonly max: number;
  /** The value of an empty field. Without it, an empty field prevents the form from being submitted. */
  readonly emptyValue?: number;
  readonly onChange: (value: number) => void;
};

/**
 * Input for a whole number. Out-of-range text is only corrected when the field is left, because the first digits of
 * 1280 are too small a number.
 */
export function NumberField({ label, value, min, max, emptyValue, onChange }: NumberFieldProps) {
  const [typed, setTyped] = useState<string | null>(null);
  const finish = () => {
    const number = typed === "" ? emptyValue : Number(typed);
    if (typed === null || number === undefined) return;
    onChange(Math.min(max, Math.max(min, Math.round(number))));
    setTyped(null);
  };
  return (
    <input
      type="number"
      className="text-field"
      aria-label={label}
      value={typed ?? value}
      min={min}
      max={max}
      // Allows a stored fraction. The arrows still change the value by 1.
      step="any"
      required
      onChange={({ currentTarget }) => {
        const number = currentTarget.valueAsNumber;
        setTyped(currentTarget.value);
        if (Number.isInteger(number) && number >= min && number <= max) onChange(number);
      }}
      onBlur={finish}
      onKeyDown={({ key }) => {
        if (key === "Enter") finish();
      }}
    />
  );
}
