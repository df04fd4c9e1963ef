import type { QlabBridge } from "../../../common/contract/controller-bridge";
import type { QlabPageState } from "./page-state";
import type { QlabView } from "./page-view";

/** The page as checking, sending and dragging know it. */
export type PageAccess = {
  readonly qlab: QlabBridge;
  readonly view: QlabView;
  change(change: Partial<QlabPageState>): void;
  /**
   * Whoever changes the selection or what it rests on begins a turn. What it gives tells whether a newer one has
   * begun. Captions that were prepared for dragging belong to the turn before.
   */
  beginTurn(): () => boolean;
  /** Gives the question whether the turn still goes on. */
  currentTurn(): () => boolean;
  /** Gives the question whether the check still counts. It does not once another one, or another context, has come. */
  beginCheck(): () => boolean;
  /** One operation at a time. It gives the line that tells how it ended. */
  run(operation: () => Promise<string>): Promise<void>;
};
