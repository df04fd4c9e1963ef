// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from "@testing-library/react";
import { useState } from "react";
import { afterEach, expect, test } from "vitest";
import { NumberField } from "./number-field";

afterEach(cleanup);

/**
 * Holds the value as a parent would. The `output` element has the implicit role "status", through
 * which the tests read the last reported number.
 */
function Width({ emptyValue }: { readonly emptyValue?: number }) {
  const [value, setValue] = useState(1920);
  return (
    <>
      <NumberField
        label="Width"
        value={value}
        min={320}
        max={16_384}
        {...(emptyValue === undefined ? {} : { emptyValue })}
        onChange={setValue}
      />
      <output>{value}</output>
    </>
  );
}

/**
 * Each text must stay in the field as typed, even if it is out of range.
 */
function type(...texts: readonly string[]) {
  const field = screen.getByLabelText<HTMLInputElement>("Width");
  for (const text of texts) {
    fireEvent.change(field, { target: { value: text } });
    expect(field.value).toBe(text);
  }
  return field;
}

// 1, 12 and 128 are below the minimum of 320, so only 1280 is reported.
test("1280 can be typed digit by digit", () => {
  render(<Width />);
  type("1", "12", "128", "1280");
  expect(screen.getByRole("status").textContent).toBe("1280");
});

test.each([
  { text: "5", value: "320" },
  { text: "99999", value: "16384" },
  { text: "1279.6", value: "1280" },
])("$text becomes $value when the field is left or Enter is pressed", ({ text, value }) => {
  // The text is entered twice, because leaving the field and pressing Enter each have to correct
  // it: 5 is raised to 320.
  render(<Width />);
  const field = type(text);
  fireEvent.blur(field);
  expect([field.value, screen.getByRole("status").textContent]).toEqual([value, value]);
  fireEvent.keyDown(type(text), { key: "Enter" });
  expect(field.value).toBe(value);
});

test("an empty field changes nothing and prevents submitting the form, unless it has a default value", () => {
  render(<Width />);
  fireEvent.blur(type(""));
  expect([type("").validity.valueMissing, screen.getByRole("status").textContent]).toEqual([true, "1920"]);
  // Without this, two fields would be labelled "Width" and `getByLabelText` would throw.
  cleanup();
  render(<Width emptyValue={320} />);
  fireEvent.blur(type(""));
  expect(screen.getByRole("status").textContent).toBe("320");
});
