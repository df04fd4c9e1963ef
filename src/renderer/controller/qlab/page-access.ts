import type { QlabBridge } from "../../../common/contract/controller-bridge";
import type { QlabPageState } from "./page-state";
import type { QlabView } from "./page-view";

/** The parts of the QLab page that checking, sending and dragging use. */
export type PageAccess = {
  readonly qlab: QlabBridge;
  readonly view: QlabView;
  /** Resolves when the latest request for a workspace's Stages has ended. */
  stagesRead: Promise<unknown>;
  change(change: Partial<QlabPageState>): void;
  /**
   * Call this when the selection or anything that it depends on changes. It discards captions that were prepared for
   * dragging. Returns a function that reports whether this is still the latest turn.
   */
  beginTurn(): () => boolean;
  /** Returns a function that reports whether the current turn is still the latest. */
  currentTurn(): () => boolean;
  /**
   * Returns a function that reports whether this check is still wanted. Another check, workspace or choice replaces
   * it.
   */
  beginCheck(): () => boolean;
  /** Runs an operation and locks the page meanwhile. The operation returns the message to show at its end. */
  run(operation: () => Promise<string>): Promise<void>;
};
