import { expect, test } from "vitest";
import { DodazezevActionResultSchema } from "./action-result";

const mismatch = "Action success must match its result code.";

test.each([
  { name: "success", result: { ok: true, code: "ok" }, messages: [] },
  { name: "a refusal without a support code", result: { ok: false, code: "not_ready" }, messages: [] },
  { name: "a failure code with ok true", result: { ok: true, code: "not_ready" }, messages: [mismatch] },
  { name: "a success code with ok false", result: { ok: false, code: "ok" }, messages: [mismatch] },
])("validates $name", ({ result, messages }) => {
  const { error } = DodazezevActionResultSchema.safeParse(result);
  expect(error?.issues.map(({ message }) => message) ?? []).toEqual(messages);
});

test.each([
  { end: "A".repeat(96), isValid: true },
  { end: "HTTP_503", isValid: true },
  { end: "A".repeat(97), isValid: false },
  { end: "", isValid: false },
  { end: "Http", isValid: false },
  { end: "A-B", isValid: false },
  { end: "A\n", isValid: false },
])("a support code ending in $end is valid: $isValid", ({ end, isValid }) => {
  const result = { ok: false, code: "internal_error", diagnosticCode: `DODAZEZEV_${end}` };
  expect(DodazezevActionResultSchema.safeParse(result).success).toBe(isValid);
});
