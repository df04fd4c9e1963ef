/*
 * Works out which captions are selected after a click, a range click or a select-all, and writes
 * the result to the page state. Both exported functions begin a turn before they change anything,
 * and drop the answer of `selectRange` if a newer turn has begun meanwhile. That call supplies the
 * keys of captions outside the loaded page.
 */
import { MAX_CUES } from "@lanternquill/projection-core/validation/field-rules";
import { QLAB_SELECTION_LIMIT } from "../../../../common/qlab/authoring-records";
import type { QlabLibraryRow } from "../../../../common/qlab/window-contract";
import { qlabPageCopy } from "../../../../common/texts/qlab-page-copy";
import type { QlabPage } from "../qlab-page";
import { libraryFilter } from "./load-library-page";

/** Handles a click on a caption. With `isRange`, adds all captions between this one and the one clicked before. */
export async function selectRow(page: QlabPage, row: QlabLibraryRow, isRange: boolean): Promise<void> {
  const { view } = page;
  const { anchor } = view;
  const filter = libraryFilter(view);
  if (!row.exportable || view.selectionLocked || !filter) return;
  const isCurrent = page.beginTurn();
  // A range click without an anchor counts as a plain click.
  if (!isRange || anchor === null) {
    page.change({ selection: toggled(view.selection, row.key), anchor: row.position });
    return;
  }
  const range = await page.qlab.selectRange({ ...filter, from: anchor, to: row.position }).catch(() => null);
  if (!isCurrent() || range?.code !== "ok") return;
  // The selection is read again because `view` may be outdated after the wait. Its keys come
  // first, so the limit cuts off the end of the new range.
  const union = new Set([...page.view.selection, ...range.keys]);
  page.change({ selection: new Set([...union].slice(0, QLAB_SELECTION_LIMIT)) });
}

function toggled(selection: ReadonlySet<string>, key: string): ReadonlySet<string> {
  const next = new Set(selection);
  // `delete` returns true if the key was selected. At the limit, a new key is ignored.
  if (!next.delete(key) && next.size < QLAB_SELECTION_LIMIT) next.add(key);
  return next;
}

/** Selects or deselects all captions that match the search, including those on other pages. */
export async function selectAll(page: QlabPage, isSelected: boolean): Promise<void> {
  const isCurrent = page.beginTurn();
  if (!isSelected) return page.change({ selection: new Set() });
  await page.run(async () => {
    const filter = libraryFilter(page.view);
    const range = filter && (await page.qlab.selectRange({ ...filter, from: 0, to: MAX_CUES - 1 }));
    if (!isCurrent()) return "";
    // Also true when no show is open, because `range` is null then.
    if (range?.code !== "ok") return qlabPageCopy(page.view.locale).failed;
    page.change({ selection: new Set(range.keys) });
    return "";
  });
}
