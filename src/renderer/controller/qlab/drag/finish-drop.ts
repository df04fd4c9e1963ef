import { qlabPageCopy } from "../../../../common/texts/qlab-page-copy";
import type { PageAccess } from "../page-access";
import { checkPlacement } from "../placement/check-placement";
import { updateBesideNew } from "../transfer/update-captions";
import type { PreparedDrop } from "./drag-state";

/** Updates the other selected captions after the new ones were dropped in QLab. */
export function finishDrop(page: PageAccess, { newCount, placedKeys }: PreparedDrop): Promise<void> {
  return page.run(() => updateBesideNew(page, newCount, placedKeys));
}

/** Reports a drop that QLab hasn't confirmed, and checks again what is in QLab. */
export async function reportUnverifiedDrop(page: PageAccess, code: string | null): Promise<void> {
  const { locale, qlab, checkContext } = page.view;
  const { completed, total } = qlab?.authoringProgress ?? {};
  const progress = total !== undefined && `${completed} / ${total}`;
  const message = [qlabPageCopy(locale).dropNotVerified, progress, code].filter(Boolean).join(" · ");
  const checking = checkPlacement(page);
  const isCurrent = page.currentTurn();
  await checking;
  if (isCurrent() && page.view.checkContext === checkContext) page.change({ message });
}
