/*
 * Checks how `parseShortcut` splits a shortcut into key and modifiers. The platform is passed in,
 * so the results don't depend on the computer that runs the tests.
 */
import { expect, test } from "vitest";
import { parseShortcut } from "./menu";

/**
 * The result without modifiers. Its command is the 3 that the tests pass in.
 */
const keys = { command: 3, hasControl: false, hasAlt: false, hasShift: false, hasMeta: false };

test.each([
  { shortcut: "CommandOrControl+1", pressed: { ...keys, key: "1", hasControl: true } },
  { shortcut: "Ctrl+Shift+Z", pressed: { ...keys, key: "z", hasControl: true, hasShift: true } },
  { shortcut: "Alt+Enter", pressed: { ...keys, key: "enter", hasAlt: true } },
  { shortcut: "F11", pressed: { ...keys, key: "f11" } },
])("$shortcut", ({ shortcut, pressed }) => {
  expect(parseShortcut(shortcut, 3, "linux")).toEqual(pressed);
});

test("the main modifier key on a Mac is Command", () => {
  expect(parseShortcut("CommandOrControl+1", 3, "darwin")).toEqual({ ...keys, key: "1", hasMeta: true });
});
