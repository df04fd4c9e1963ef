/*
 * Renders a single status line, either a spinner during the preparation or the instruction for
 * dragging with its counts.
 */
import { formatQlabCopy, type qlabPageCopy } from "../../../../common/texts/qlab-page-copy";

type QlabDragHintProps = {
  readonly copy: ReturnType<typeof qlabPageCopy>;
  readonly preparing: boolean;
  readonly newCount: number;
  /**
   * With 0, the part about updating is left out. Neither count is shown during the preparation.
   */
  readonly placedCount: number;
};

/** Tells the user that the selected captions can be dragged, or are being prepared. */
export function QlabDragHint({ copy, preparing, newCount, placedCount }: QlabDragHintProps) {
  return (
    <p role="status" aria-busy={preparing}>
      {preparing ? (
        <>
          <span className="qlab-spinner" aria-hidden="true" /> {copy.preparing}
        </>
      ) : (
        <>
          <strong>⠿ {copy.dragHint}</strong> · {formatQlabCopy(copy.dragNew, { n: newCount })}
          {placedCount > 0 && ` · ${formatQlabCopy(copy.dragAlsoUpdate, { n: placedCount })}`}
        </>
      )}
    </p>
  );
}
