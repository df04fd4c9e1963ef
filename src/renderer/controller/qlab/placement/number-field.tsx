import { useState } from "react";

type NumberFieldProps = {
  readonly label: string;
  readonly value: number;
  readonly min: number;
  readonly max: number;
  /** Stands for an empty field. Without it a form with an empty field cannot be sent. */
  readonly emptyValue?: number;
  readonly onChange: (value: number) => void;
};

/** A whole number. What is typed stays as it is until the field is left: 1280 begins with a number that is too small. */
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
      // The arrows still go by 1, and a stored fraction is no fault.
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
