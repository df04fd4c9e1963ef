/** What is known about the request; a fact that is left out refuses nothing. */
export type ProjectionWindowMutation = {
  readonly action: "open" | "close" | "quick_edit";
  /** The request comes from the page of an open output. */
  readonly rendererBound?: boolean;
  readonly packageAvailable?: boolean;
  readonly packageActivationRunning?: boolean;
  readonly outputConfigured?: boolean;
  /** Another open output holds the display. */
  readonly displayOccupied?: boolean;
};

export type ProjectionWindowMutationRejection = "invalid_request" | "not_ready" | "display_in_use";

/** Why a projection window may not be opened, closed or edited now; null when it may. */
export function resolveProjectionWindowMutationRejection(
  mutation: ProjectionWindowMutation,
): ProjectionWindowMutationRejection | null {
  const { action } = mutation;
  if (action === "quick_edit" && mutation.rendererBound === false) return "invalid_request";
  // The operator can always take a picture off the wall.
  if (action === "close") return null;
  if (mutation.packageAvailable === false) return "not_ready";
  if (action === "quick_edit") return null;
  if (mutation.packageActivationRunning === true) return "not_ready";
  if (mutation.outputConfigured === false) return "invalid_request";
  return mutation.displayOccupied === true ? "display_in_use" : null;
}
