/*
 * Puts the search field, the send button, the transfer area, the list with its paging and the drag
 * footer into one box. It holds no state: what it shows is computed from the view, and input goes
 * back through `page.change` or the functions for selecting and sending. Several locks in the view
 * disable different controls, so the search can be blocked separately from sending.
 */
import { formatQlabCopy, qlabPageCopy } from "../../../../common/texts/qlab-page-copy";
import { DragFooter } from "../drag/drag-footer";
import type { QlabView } from "../page-view";
import type { QlabPage } from "../qlab-page";
import { sendSelected } from "../transfer/send-captions";
import { TransferArea } from "../transfer/transfer-area";
import { CaptionList } from "./caption-list";
import { ROWS_PER_PAGE } from "./load-library-page";
import { selectAll } from "./select-captions";

type LibrarySectionProps = { readonly page: QlabPage; readonly view: QlabView };

/** The list in which captions are selected and sent to QLab. */
export function LibrarySection({ page, view }: LibrarySectionProps) {
  // The offset counts captions, not pages. With 100 rows per page and 250 matches, an offset of
  // 200 shows 201–250, and the next page is disabled because 300 is past the end.
  const { locale, show, selection, offset, locked, checking, placedKeys, newKeys } = view;
  const copy = qlabPageCopy(locale);
  // Until a page is loaded, the total comes from the show and the other counts are 0, which also
  // hides the paging and disables the checkbox.
  const { filtered = 0, total = show?.cueCount, exportable = 0 } = view.page ?? {};
  // Each selected caption has to be known as either placed or new. With 5 selected, 2 placed and 2
  // new, one is still undecided and sending stays disabled.
  const isSendable = selection.size > 0 && placedKeys.length + newKeys.length === selection.size;
  // Without the first condition, an empty list would count as fully selected, because 0 equals 0.
  const isAllSelected = exportable > 0 && selection.size === exportable;
  return (
    <section className="qlab-box">
      <div className="qlab-row">
        <input
          type="search"
          className="text-field"
          aria-label={copy.search}
          placeholder={copy.search}
          value={view.query}
          maxLength={128}
          disabled={view.contextLocked}
          onChange={({ currentTarget }) => page.change({ query: currentTarget.value })}
        />
        <span id="qlab-count" className="muted">
          {formatQlabCopy(copy.selected, { n: selection.size })} · {filtered} / {total}
        </span>
        <button
          type="button"
          id="qlab-send"
          className="button button--primary qlab-row__end"
          disabled={locked || checking || !view.chosenWorkspace || !isSendable}
          onClick={() => void sendSelected(page)}
        >
          {copy.sendSelected}
        </button>
      </div>
      <TransferArea page={page} view={view} />
      <label className="qlab-check">
        <input
          type="checkbox"
          ref={(box) => {
            // The mixed state exists only as a DOM property, so it can't be set as an attribute.
            // This function is a new one on each render, so React calls it again and the state
            // stays current. The box is null when React detaches it.
            if (box) box.indeterminate = selection.size > 0 && !isAllSelected;
          }}
          checked={isAllSelected}
          disabled={view.selectionLocked || checking || exportable === 0}
          onChange={({ currentTarget }) => void selectAll(page, currentTarget.checked)}
        />
        {copy.selectAll}
      </label>
      <CaptionList page={page} view={view} />
      {filtered > ROWS_PER_PAGE && (
        <div className="qlab-row qlab-paging">
          <button
            type="button"
            className="button"
            disabled={offset === 0}
            onClick={() => page.change({ offset: Math.max(0, offset - ROWS_PER_PAGE) })}
          >
            {copy.previousPage}
          </button>
          <span>
            {offset + 1}–{Math.min(offset + ROWS_PER_PAGE, filtered)}
          </span>
          <button
            type="button"
            className="button"
            disabled={offset + ROWS_PER_PAGE >= filtered}
            onClick={() => page.change({ offset: offset + ROWS_PER_PAGE })}
          >
            {copy.nextPage}
          </button>
        </div>
      )}
      <DragFooter view={view} />
      <p className="muted">{copy.license}</p>
    </section>
  );
}
