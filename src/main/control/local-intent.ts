import type { ProjectionV1State } from "@lanternquill/projection-core/session/state";

/** What the phones follow of the projection. */
const PUBLISHED_FIELDS = [
  "localProjectionIndex",
  "showLive",
  "blackoutActive",
  "hideCharacterNames",
  "showPreviousLine",
] as const satisfies readonly (keyof ProjectionV1State)[];

/** False when the operator has done something between the two that the phones must be told. */
export function sameLocalProjectionIntent(left: ProjectionV1State, right: ProjectionV1State): boolean {
  return PUBLISHED_FIELDS.every((field) => left[field] === right[field]);
}
