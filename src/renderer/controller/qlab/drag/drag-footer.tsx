import { formatQlabCopy, qlabPageCopy } from "../../../../common/texts/qlab-page-copy";
import type { QlabView } from "../page-view";

/** What can be done with the chosen captions beside sending them. */
export function DragFooter({ view }: { readonly view: QlabView }) {
  const { locale, selection, placedKeys, newKeys, contextLocked } = view;
  const copy = qlabPageCopy(locale);
  if (contextLocked) return null;
  if (selection.size === 0) return <p className="muted">{copy.selectFirst}</p>;
  if (newKeys.length > 0 || placedKeys.length === 0) return null;
  return <p>{formatQlabCopy(copy.updateSelected, { n: placedKeys.length })}</p>;
}
