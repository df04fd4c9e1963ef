import type { CloudPackages } from "../../../common/contract/cloud-packages";

/** Corrections of the text that reach a show while it runs. */
export interface SubtitleUpdates {
  readonly busy: boolean;
  /** Undefined where no corrections can come. */
  snapshot(): CloudPackages["operatorUpdate"];
}

export const idleSubtitleUpdates: SubtitleUpdates = { busy: false, snapshot: () => undefined };
