/*
 * Checks on which of three displays an output would open, using a table of cases. A case can
 * change the output under test, put a second output on a display or pass the operator's choice.
 * Both outputs are otherwise closed and expect no display, so each case states only what matters
 * to it.
 */
import { expect, test } from "vitest";
import { outputRuntime } from "../../../../tests/builders/snapshots";
import type { ProjectionOutputRuntime } from "../../../common/contract/controller-projection";
import type { DisplaySummary } from "../../../common/contract/controller-snapshot";
import { resolveProjectionDisplaySelection } from "./display-selection";

/**
 * The label differs from the id, so a show that expects "Display 2" can match only by label and
 * still gets the id "2".
 */
const display = (id: string, change: Partial<DisplaySummary> = {}): DisplaySummary => ({
  id,
  label: `Display ${id}`,
  internal: false,
  primary: false,
  bounds: { x: 0, y: 0, width: 1920, height: 1080 },
  ...change,
});
/**
 * The preferred displays come last on purpose, since simply taking the first one would give "1".
 */
const displays = [display("1"), display("2", { primary: true }), display("3", { internal: true })];
const closed = { open: false, displayId: null, expectedDisplayId: null };

test.each<{
  readonly name: string;
  readonly output?: Partial<ProjectionOutputRuntime>;
  readonly otherOn?: string;
  readonly chosen?: string;
  readonly selection: string;
}>([
  { name: "the internal display by default", selection: "3" },
  { name: "the primary display if the internal one is in use", otherOn: "3", selection: "2" },
  { name: "the operator's choice", chosen: "1", selection: "1" },
  { name: "another display if the operator's choice is in use", chosen: "1", otherOn: "1", selection: "3" },
  { name: "the display that the show specifies", output: { expectedDisplayId: "Display 2" }, selection: "2" },
  {
    name: "no display if the specified one is missing",
    output: { expectedDisplayId: "Balcony" },
    selection: "",
  },
  {
    name: "its current display while it is open",
    output: { open: true, displayId: "2" },
    chosen: "1",
    selection: "2",
  },
])("an output uses $name", ({ output: change = {}, otherOn, chosen, selection }) => {
  const output = { ...outputRuntime("main"), ...closed, ...change };
  const other = {
    ...outputRuntime("screen-b"),
    ...closed,
    ...(otherOn && { open: true, displayId: otherOn }),
  };
  const outputs = [output, other];
  // With "1" both chosen and in use, "2" and "3" are free, and the internal "3" comes before the
  // primary "2".
  expect(resolveProjectionDisplaySelection({ displays, output, outputs, selectedDisplayId: chosen })).toBe(
    selection,
  );
});
