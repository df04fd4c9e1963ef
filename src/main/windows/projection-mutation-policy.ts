/** Conditions of the request. A missing one doesn't cause a refusal. */
export type ProjectionWindowMutation = {
  readonly action: "open" | "close" | "quick_edit";
  /** The request comes from the page of an open output. */
  readonly rendererBound?: boolean;
  readonly packageAvailable?: boolean;
  readonly packageActivationRunning?: boolean;
  readonly outputConfigured?: boolean;
  /** Another output is open on the display. */
  readonly displayOccupied?: boolean;
};

export type ProjectionWindowMutationRejection = "invalid_request" | "not_ready" | "display_in_use";

/** Why a projection window may not be opened, closed or edited now, or null if it may. */
export function resolveProjectionWindowMutationRejection(
  mutation: ProjectionWindowMutation,
): ProjectionWindowMutationRejection | null {
  const { action } = mutation;
  if (action === "quick_edit" && mutation.rendererBound === false) return "invalid_request";
  // The operator must always be able to take a picture off the display.
  if (action === "close") return null;
  if (mutation.packageAvailable === false) return "not_ready";
  if (action === "quick_edit") return null;
  if (mutation.packageActivationRunning === true) return "not_ready";
  if (mutation.outputConfigured === false) return "invalid_request";
  return mutation.displayOccupied === true ? "display_in_use" : null;
}
