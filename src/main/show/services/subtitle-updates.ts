import type { CloudPackages } from "../../../common/contract/cloud-packages";

/** Corrections of the text that reach a show while it runs. */
export interface SubtitleUpdates {
  /** One is on its way to the stage and the phones, and has to be there or taken back before another show opens. */
  readonly busy: boolean;
  /** The operator waits for it. */
  readonly pausesShow: boolean;
  /** Nothing new begins from then on. */
  stop(): void;
  /** Undefined where no corrections can come. */
  snapshot(): CloudPackages["operatorUpdate"];
}

export const idleSubtitleUpdates: SubtitleUpdates = {
  busy: false,
  pausesShow: false,
  stop: () => undefined,
  snapshot: () => undefined,
};
