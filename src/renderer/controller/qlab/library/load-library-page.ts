import { qlabPageCopy } from "../../../../common/texts/qlab-page-copy";
import type { PageAccess } from "../page-access";
import type { QlabView } from "../page-view";

export const ROWS_PER_PAGE = 200;

/** The filter for the listed captions. Null while no show is open. */
export function libraryFilter({ show, language, query, choices }: QlabView) {
  return show && { packageId: show.packageId, language, query, stageDirectionMode: choices.stageMode };
}

/** Loads the visible part of the list. Until then, the previous one stays. */
export async function loadLibraryPage(page: PageAccess): Promise<void> {
  const { active, offset, libraryContext, locale } = page.view;
  const filter = libraryFilter(page.view);
  if (!active || !filter) return;
  const isCurrent = () => page.view.libraryContext === libraryContext;
  try {
    const found = await page.qlab.queryLibrary({ ...filter, offset, limit: ROWS_PER_PAGE });
    if (isCurrent()) page.change({ page: found });
  } catch {
    if (isCurrent()) page.change({ message: qlabPageCopy(locale).failed });
  }
}
