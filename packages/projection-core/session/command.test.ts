/*
 * Checks that command creation fills in omitted fields, refuses an incomplete or unsupported
 * scope, and still gives distinct ids when the platform offers no `randomUUID`. Clock and id
 * source are passed in, so a whole command can be compared exactly. Stubbed globals are restored
 * after each test, which keeps the removed `crypto` from affecting later ones.
 */
import { afterEach, expect, test, vi } from "vitest";
import { commandAffectsCuePosition, createProjectionCommand } from "./command";
import type { ProjectionScope } from "./scope";

const scope: ProjectionScope = {
  tenantId: "t",
  showId: "s",
  jobId: "j",
  broadcastId: null,
  outputId: "main",
};
const options = { now: () => Date.UTC(2025, 0, 31, 19, 30), createId: () => "c-1" };

afterEach(() => vi.unstubAllGlobals());

test("accepts a move to the first cue", () => {
  // Cue 0 is falsy, so a default applied with `||` instead of `??` would turn it into null and
  // fail here.
  const command = createProjectionCommand({ type: "move_to_sequence", scope, sequence: 0 }, options);
  expect(command).toStrictEqual({
    id: "c-1",
    type: "move_to_sequence",
    issuedAt: "2025-01-31T19:30:00.000Z",
    source: "doz",
    scope,
    sequence: 0,
    lineId: null,
    payload: {},
  });
  expect(commandAffectsCuePosition(command)).toBe(true);
  expect(commandAffectsCuePosition({ ...command, sequence: null })).toBe(false);
  expect(commandAffectsCuePosition({ ...command, type: "blackout" })).toBe(false);
});

test.each([
  { spoiled: { tenantId: "  ", showId: "" }, message: "Projection command requires tenantId." },
  { spoiled: { jobId: "" }, message: "Projection command requires jobId." },
  {
    spoiled: { outputId: "screen-d" as "main" },
    message: 'Projection V1 only supports outputId "main", "screen-b", or "screen-c".',
  },
])("refuses a scope: $message", ({ spoiled, message }) => {
  const createId = vi.fn(() => "c-1");
  const input = { type: "blackout", scope: { ...scope, ...spoiled } } as const;
  expect(() => createProjectionCommand(input, { createId })).toThrow(message);
  // The scope is checked first, so a refused command uses up no id.
  expect(createId).not.toHaveBeenCalled();
});

test("creates unique ids within one millisecond even without randomUUID", () => {
  vi.stubGlobal("crypto", undefined);
  // Both commands read the same clock value, 5, so only the counter can tell their ids apart.
  const ids = [1, 2].map(() => createProjectionCommand({ type: "blackout", scope }, { now: () => 5 }).id);
  expect(ids[0]).toMatch(/^projection-command-5-\d+$/);
  expect(new Set(ids).size).toBe(2);
});
