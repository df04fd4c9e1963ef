/*
 * Checks the search for the next cue to show, forward and backward from a start index. The start
 * itself is the first candidate, and stage directions are passed over only on request. Null means
 * that no cue is left in that direction.
 */
import { expect, test } from "vitest";
import {
  findProjectionOperatorBackwardCueIndex as backward,
  findProjectionOperatorForwardCueIndex as forward,
} from "./cue-navigation";

const spoken = {};
const stage = { isStageDirection: true };
/**
 * A second marker, which must be skipped just like `isStageDirection`.
 */
const consoleStage = { isStage: true };
const mistyped = { isStageDirection: "true" };

// A start outside the list is moved to the nearest end if cues lie ahead: forward from -5 finds 0,
// and backward from 10 finds 2. If the search leads away from the list, the result is null.
test.each([
  {
    name: "forward over a run of stage directions",
    find: forward,
    cues: [spoken, stage, consoleStage, spoken],
    start: 1,
    skip: true,
    index: 3,
  },
  {
    name: "forward onto a stage direction when not skipping",
    find: forward,
    cues: [spoken, stage, spoken],
    start: 1,
    skip: false,
    index: 1,
  },
  {
    name: "forward from before the show",
    find: forward,
    cues: [spoken, spoken],
    start: -5,
    skip: true,
    index: 0,
  },
  {
    name: "forward from past the end",
    find: forward,
    cues: [spoken, spoken],
    start: 2,
    skip: false,
    index: null,
  },
  {
    name: "forward when only stage directions are left",
    find: forward,
    cues: [spoken, stage, stage],
    start: 1,
    skip: true,
    index: null,
  },
  {
    name: "only the value true marks a stage direction",
    find: forward,
    cues: [mistyped],
    start: 0,
    skip: true,
    index: 0,
  },
  {
    name: "backward over a stage direction",
    find: backward,
    cues: [stage, spoken, stage],
    start: 2,
    skip: true,
    index: 1,
  },
  {
    name: "backward when only stage directions are left",
    find: backward,
    cues: [stage, spoken],
    start: 0,
    skip: true,
    index: null,
  },
  {
    name: "backward from past the end",
    find: backward,
    cues: [stage, spoken, stage],
    start: 10,
    skip: false,
    index: 2,
  },
  {
    name: "backward from before the show",
    find: backward,
    cues: [spoken],
    start: -1,
    skip: false,
    index: null,
  },
])("$name", ({ find, cues, start, skip, index }) => {
  // Index 0 is a valid result, so it must stay distinct from null.
  expect(find(cues, start, skip)).toBe(index);
});
