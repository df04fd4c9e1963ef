/*
 * Checks the path from a key event to an operator action. The first table covers turning an event
 * into a shortcut code, the next tests cover validating stored bindings, and the last table runs
 * both steps together with the guards against unintended presses. Invalid input gives null
 * throughout, not an exception.
 */
import { expect, test } from "vitest";
import {
  normalizeProjectionOperatorShortcutBindings,
  normalizeProjectionOperatorShortcutCode,
  resolveProjectionOperatorShortcut,
} from "./shortcuts";

// "KeyQ" with the character "a" is what a French layout reports: the position wins. "Numpad5" is
// not a supported code, so the character "5" decides and gives "Digit5". Codes are case-sensitive,
// so "keyq" is refused.
test.each([
  { event: { code: "KeyQ", key: "a" }, code: "KeyQ" },
  { event: { code: "", key: "q" }, code: "KeyQ" },
  { event: { code: "Numpad5", key: "5" }, code: "Digit5" },
  { event: { code: "NumpadEnter", key: "Enter" }, code: "Enter" },
  { event: { key: " " }, code: "Space" },
  { event: { code: "keyq" }, code: null },
  { event: { code: "Escape", key: "Escape" }, code: null },
  { event: { key: "é" }, code: null },
  { event: {}, code: null },
])("the key $event is $code", ({ event, code }) => {
  expect(normalizeProjectionOperatorShortcutCode(event)).toBe(code);
});

const bindings = { previous: "KeyA", next: "KeyD", blackout: "Digit0" };

// One bad entry refuses the whole set. Nothing is filled in from the defaults.
test.each([
  { name: "nothing", value: null },
  { name: "a list", value: ["KeyA", "KeyD", "Digit0"] },
  { name: "a missing action", value: { ...bindings, next: undefined } },
  { name: "an unsupported key", value: { ...bindings, next: "Tab" } },
  { name: "one key for two actions", value: { ...bindings, next: "KeyA" } },
])("bindings with $name are refused", ({ value }) => {
  expect(normalizeProjectionOperatorShortcutBindings(value)).toBeNull();
});

test("bindings only contain the three known actions", () => {
  expect(normalizeProjectionOperatorShortcutBindings({ ...bindings, standby: "KeyS" })).toEqual(bindings);
});

/**
 * A press of the default blackout key that passes every guard, so each case below shows the effect
 * of its own change.
 */
const press = {
  code: "Space",
  key: " ",
  repeat: false,
  metaKey: false,
  ctrlKey: false,
  altKey: false,
  shiftKey: false,
  editableTarget: false,
};

// `bindings: null` differs from leaving bindings out: only undefined selects the defaults. With
// custom bindings, Space has no action because the defaults are replaced, not merged.
test.each([
  { name: "the default key", change: {}, action: "blackout" },
  { name: "a bound key", change: { bindings, code: "KeyD" }, action: "next" },
  { name: "a default key after the operator has replaced it", change: { bindings }, action: null },
  { name: "any key with invalid bindings", change: { bindings: null }, action: null },
  { name: "a key held down", change: { repeat: true }, action: null },
  { name: "a key with Command", change: { metaKey: true }, action: null },
  { name: "a key with Control", change: { ctrlKey: true }, action: null },
  { name: "a key with Alt", change: { altKey: true }, action: null },
  { name: "a key with Shift", change: { shiftKey: true }, action: null },
  { name: "a key typed into a field", change: { editableTarget: true }, action: null },
])("$name gives $action", ({ change, action }) => {
  expect(resolveProjectionOperatorShortcut({ ...press, ...change })).toBe(action);
});
