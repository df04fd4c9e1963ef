/*
 * Checks that a fatal error is described by its type and by a place in the program's own scripts,
 * never by its message. The first stack frame directly in the program's folder counts; frames
 * elsewhere or in a subfolder give no place.
 */
import { expect, test } from "vitest";
import { fatalContext } from "./fatal-context";

const FOLDER = "file:///opt/program/main/";

test.each([
  {
    place: "a script that the main script imports",
    frames: ["at activate (file:///opt/program/main/chunk-6YHJKIPP.mjs:34466:12)"],
    expected: { line: 34466, column: 12 },
  },
  {
    place: "the program's first line in a longer stack",
    frames: ["at node:internal/timers:614:17", `at ${FOLDER}index.mjs:120:7`, `at ${FOLDER}index.mjs:5:1`],
    expected: { line: 120, column: 7 },
  },
  {
    place: "another program's folder",
    frames: ["at run (file:///opt/other/main/index.mjs:3:4)", `at run (${FOLDER}renderer/index.mjs:3:4)`],
    expected: { line: undefined, column: undefined },
  },
])("an error in $place", ({ frames, expected }) => {
  const error = new TypeError("Hamlet");
  // The real stack would point to this test, so a made-up one replaces it.
  error.stack = ["TypeError: Hamlet", ...frames.map((frame) => `    ${frame}`)].join("\n");
  const { line, column, ...rest } = fatalContext(error, FOLDER);
  expect({ line, column }).toEqual(expected);
  expect(rest).toEqual({ source: "main", reason: "TypeError" });
});
