import { expect, test } from "vitest";
import { outputRuntime } from "../../../../../tests/builders/snapshots";
import type { ProjectionOutputRuntime } from "../../../../common/contract/controller-projection";
import type { DisplaySummary } from "../../../../common/contract/controller-snapshot";
import { resolveProjectionDisplaySelection } from "./display-selection";

const display = (id: string, change: Partial<DisplaySummary> = {}): DisplaySummary => ({
  id,
  label: `Display ${id}`,
  internal: false,
  primary: false,
  bounds: { x: 0, y: 0, width: 1920, height: 1080 },
  ...change,
});
const displays = [display("1"), display("2", { primary: true }), display("3", { internal: true })];
const closed = { open: false, displayId: null, expectedDisplayId: null };

test.each<{
  readonly name: string;
  readonly output?: Partial<ProjectionOutputRuntime>;
  readonly otherOn?: string;
  readonly chosen?: string;
  readonly selection: string;
}>([
  { name: "the internal display when nothing is known", selection: "3" },
  { name: "the primary display when that is taken", otherOn: "3", selection: "2" },
  { name: "the operator's choice", chosen: "1", selection: "1" },
  { name: "another one when the choice is taken", chosen: "1", otherOn: "1", selection: "3" },
  { name: "the display that the show names", output: { expectedDisplayId: "Display 2" }, selection: "2" },
  {
    name: "none in place of a missing one that the show names",
    output: { expectedDisplayId: "Balcony" },
    selection: "",
  },
  {
    name: "its own while it is open",
    output: { open: true, displayId: "2" },
    chosen: "1",
    selection: "2",
  },
])("an output takes $name", ({ output: change = {}, otherOn, chosen, selection }) => {
  const output = { ...outputRuntime("main"), ...closed, ...change };
  const other = {
    ...outputRuntime("screen-b"),
    ...closed,
    ...(otherOn && { open: true, displayId: otherOn }),
  };
  const outputs = [output, other];
  expect(resolveProjectionDisplaySelection({ displays, output, outputs, selectedDisplayId: chosen })).toBe(
    selection,
  );
});
