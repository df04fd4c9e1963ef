/*
 * Checks which reason is given for refusing to open, close or edit a projection window, and which
 * reason wins when several apply. The table changes single conditions of a request that would be
 * allowed; the last test leaves the conditions out altogether.
 */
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

// Cases with two failing conditions pin down the order of the checks. With no package and an
// occupied display the answer is "not_ready", because the package is checked before the display.
// Quick edits are accepted before the check for a running activation, so that one doesn't stop
// them.
test.each([
  { name: "opening a configured output on a free display", change: {}, rejection: null },
  {
    name: "opening without a valid package, on an occupied display",
    change: { packageAvailable: false, displayOccupied: true },
    rejection: "not_ready",
  },
  {
    name: "opening while another show is being opened",
    change: { packageActivationRunning: true },
    rejection: "not_ready",
  },
  {
    name: "opening an output that the show doesn't use, on an occupied display",
    change: { outputConfigured: false, displayOccupied: true },
    rejection: "invalid_request",
  },
  { name: "opening on an occupied display", change: { displayOccupied: true }, rejection: "display_in_use" },
  {
    name: "closing, under any conditions",
    change: { action: "close", packageAvailable: false, packageActivationRunning: true },
    rejection: null,
  },
  {
    name: "editing from another page, without a package",
    change: { action: "quick_edit", rendererBound: false, packageAvailable: false },
    rejection: "invalid_request",
  },
  {
    name: "editing without a package",
    change: { action: "quick_edit", packageAvailable: false },
    rejection: "not_ready",
  },
  {
    name: "editing while another show is being opened",
    change: { action: "quick_edit", packageActivationRunning: true },
    rejection: null,
  },
] as const)("$name: $rejection", ({ change, rejection }) => {
  // The change is spread last, so it overrides the allowed defaults, including the action.
  expect(resolveProjectionWindowMutationRejection({ ...allowed, ...change })).toBe(rejection);
});

test("a missing condition doesn't cause a refusal", () => {
  // Conditions are compared strictly with true or false, so an undefined one passes each check.
  expect(resolveProjectionWindowMutationRejection({ action: "open" })).toBeNull();
  expect(resolveProjectionWindowMutationRejection({ action: "quick_edit" })).toBeNull();
});
