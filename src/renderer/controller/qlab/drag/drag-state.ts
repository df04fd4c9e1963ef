/** New captions that are ready to be dropped in QLab. */
export type PreparedDrop = {
  readonly transferId: string;
  readonly newCount: number;
  /** Selected captions that are already in QLab. They are updated after the drop. */
  readonly placedKeys: readonly string[];
  readonly checkContext: string;
};

/** The page's state of a drag. */
export type DragState = {
  /** The `key` of the last preparation, whether it succeeded or not. Null to prepare again. */
  readonly attempted: string | null;
  readonly isPreparing: boolean;
  /** Dragging isn't possible on this computer. */
  readonly isUnsupported: boolean;
  readonly prepared: PreparedDrop | null;
  /** The `mountKey` for which the rows can be dragged. */
  readonly mounted: string | null;
};

export const NO_DRAG: DragState = {
  attempted: null,
  isPreparing: false,
  isUnsupported: false,
  prepared: null,
  mounted: null,
};
