/** New captions that may be dropped in QLab at any moment. */
export type PreparedDrop = {
  readonly transferId: string;
  readonly newCount: number;
  /** Chosen together with them. These are brought up to date after the drop. */
  readonly placedKeys: readonly string[];
  readonly checkContext: string;
};

/** How far the page has come with a drag. */
export type DragState = {
  /** The choice that was prepared last, whether that went well or not. Null to prepare it again. */
  readonly attempted: string | null;
  readonly isPreparing: boolean;
  /** This computer will never drag. */
  readonly isUnsupported: boolean;
  readonly prepared: PreparedDrop | null;
  /** The choice whose rows can be taken hold of. */
  readonly mounted: string | null;
};

export const NO_DRAG: DragState = {
  attempted: null,
  isPreparing: false,
  isUnsupported: false,
  prepared: null,
  mounted: null,
};
