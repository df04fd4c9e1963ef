import { expect, test } from "vitest";
import {
  type ProjectionWindowMutation,
  resolveProjectionWindowMutationRejection,
} from "./projection-mutation-policy";

const allowed: ProjectionWindowMutation = {
  action: "open",
  rendererBound: true,
  packageAvailable: true,
  packageActivationRunning: false,
  outputConfigured: true,
  displayOccupied: false,
};

test.each([
  { name: "an open with all in order", change: {}, rejection: null },
  {
    name: "an open without a package, on a taken display",
    change: { packageAvailable: false, displayOccupied: true },
    rejection: "not_ready",
  },
  {
    name: "an open during an activation",
    change: { packageActivationRunning: true },
    rejection: "not_ready",
  },
  {
    name: "an open of an output that is off, on a taken display",
    change: { outputConfigured: false, displayOccupied: true },
    rejection: "invalid_request",
  },
  { name: "an open on a taken display", change: { displayOccupied: true }, rejection: "display_in_use" },
  {
    name: "a close, whatever else",
    change: { action: "close", packageAvailable: false, packageActivationRunning: true },
    rejection: null,
  },
  {
    name: "an edit from a strange page without a package",
    change: { action: "quick_edit", rendererBound: false, packageAvailable: false },
    rejection: "invalid_request",
  },
  {
    name: "an edit without a package",
    change: { action: "quick_edit", packageAvailable: false },
    rejection: "not_ready",
  },
  {
    name: "an edit during an activation",
    change: { action: "quick_edit", packageActivationRunning: true },
    rejection: null,
  },
] as const)("$name: $rejection", ({ change, rejection }) => {
  expect(resolveProjectionWindowMutationRejection({ ...allowed, ...change })).toBe(rejection);
});

test("facts that are left out refuse nothing", () => {
  expect(resolveProjectionWindowMutationRejection({ action: "open" })).toBeNull();
  expect(resolveProjectionWindowMutationRejection({ action: "quick_edit" })).toBeNull();
});
