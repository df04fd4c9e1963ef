/** Reasons why captions can't be dragged that the operator can do something about. */
export type DragRefusalCode = "drag_unsupported" | "memo_not_draggable" | "stage_needs_save";

export class DragRefusal extends Error {
  override readonly name = "DragRefusal";
  constructor(
    readonly code: DragRefusalCode,
    message: string,
  ) {
    super(message);
  }
}
