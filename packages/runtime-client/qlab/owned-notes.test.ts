/*
 * Checks where the caption key is looked for in a cue's notes. One complete metadata block wins
 * over the text around it, notes without a block are searched as a whole, and repeated or unclosed
 * marks give null.
 */
import { expect, test } from "vitest";
import { readQlabStableCueKey } from "./owned-notes";

const OPEN = "[Lanternquill metadata]";
const CLOSE = "[/Lanternquill metadata]";
const entry = "Lanternquill cue key: line:7";

test.each([
  [`Lanternquill job: 1 | ${entry} | checked`, "line:7"],
  [`${entry}\r\nmy own note`, "line:7"],
  [`Lanternquill cue key: line:8 | x ${OPEN}${entry}${CLOSE} after`, "line:7"],
  [`${OPEN}nothing here${CLOSE} ${entry}`, null],
  [`${OPEN}${OPEN}${entry}${CLOSE}`, null],
  [`${OPEN}${entry}`, null],
  [`${OPEN}${entry}${CLOSE}${CLOSE}`, null],
  ["Lanternquill cue key:  | more", null],
  ["lanternquill cue key: line:7", null],
  ["", null],
])("the notes %j contain the key %j", (notes, key) => {
  expect(readQlabStableCueKey(notes)).toBe(key);
});
