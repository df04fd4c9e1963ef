import type { CloudPackages } from "../../../common/contract/cloud-packages";

/** Corrections of the script that can be applied during a show. */
export interface SubtitleUpdates {
  /** A correction is being applied, or waits for a region that doesn't reply. */
  readonly busy: boolean;
  /** Completes the step in progress, but starts nothing new. */
  stop(): void;
  /** Undefined if this run can't receive corrections. */
  snapshot(): CloudPackages["operatorUpdate"];
}

export const idleSubtitleUpdates: SubtitleUpdates = {
  busy: false,
  stop: () => undefined,
  snapshot: () => undefined,
};
