export const PROJECTION_OUTPUT_IDS = ["main", "screen-b", "screen-c"] as const;

export type ProjectionOutputId = (typeof PROJECTION_OUTPUT_IDS)[number];

/** One output of one show. */
export type ProjectionScope = {
  readonly tenantId: string;
  readonly showId: string;
  readonly jobId: string;
  readonly broadcastId?: string | null | undefined;
  readonly outputId: ProjectionOutputId;
};

export function isProjectionOutputId(value: unknown): value is ProjectionOutputId {
  return PROJECTION_OUTPUT_IDS.some((id) => id === value);
}

/** Returns the first missing id, or null if all three are present. */
export function firstBlankShowId(
  scope: Pick<ProjectionScope, "tenantId" | "showId" | "jobId">,
): "tenantId" | "showId" | "jobId" | null {
  return (["tenantId", "showId", "jobId"] as const).find((field) => scope[field].trim() === "") ?? null;
}
