import { expect, test } from "vitest";
import { fillText } from "./fill-text";

test.each([
  { template: "{n} selected", values: { n: 0 }, filled: "0 selected" },
  { template: "{n} of {n}, {u} left", values: { n: 3 }, filled: "3 of 3, {u} left" },
  {
    template: "“{show}” in “{workspace}”",
    values: { show: "{workspace}", workspace: "$& $1" },
    filled: "“{workspace}” in “$& $1”",
  },
  { template: "{constructor}", values: {}, filled: "{constructor}" },
])("fills $template with $values", ({ template, values, filled }) => {
  expect(fillText(template, values)).toBe(filled);
});
