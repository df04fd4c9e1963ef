/*
 * Chooses the one line below the caption list, and the order of the checks decides which one wins.
 * Captions already in QLab are updated and not dragged, so the drag state matters only once the
 * selection contains new ones.
 */
import { formatQlabCopy, qlabPageCopy } from "../../../../common/texts/qlab-page-copy";
import type { QlabView } from "../page-view";
import { dragChoiceOf } from "./drag-choice";
import { QlabDragHint } from "./qlab-drag-hint";

/** Explains what else can be done with the selected captions apart from sending them. */
export function DragFooter({ view }: { readonly view: QlabView }) {
  const { locale, selection, placedKeys, newKeys, contextLocked, drag, qlab } = view;
  const copy = qlabPageCopy(locale);
  if (contextLocked) return null;
  if (selection.size === 0) return <p className="muted">{copy.selectFirst}</p>;
  if (newKeys.length === 0) {
    if (placedKeys.length === 0) return null;
    return <p>{formatQlabCopy(copy.updateSelected, { n: placedKeys.length })}</p>;
  }
  if (drag.isUnsupported) return <p>{copy.dragUnsupported}</p>;
  const { ready, preparing } = dragChoiceOf(view);
  if (!ready && !preparing) return null;
  // Prefers the count reported with the drag, and falls back to the selection while that isn't
  // known.
  const newCount = qlab?.drag.count ?? newKeys.length;
  return (
    <QlabDragHint copy={copy} preparing={preparing} newCount={newCount} placedCount={placedKeys.length} />
  );
}
