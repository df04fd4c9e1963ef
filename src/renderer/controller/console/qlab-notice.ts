import type { QlabWorkspaceSnapshot } from "../../../common/qlab/window-contract";
import { qlabPageCopy } from "../../../common/texts/qlab-page-copy";

/** What stands above the console of a live show that QLab leads or is about to lead. */
export function qlabNotice(
  qlab: QlabWorkspaceSnapshot | null,
  locale: string,
  isLive: boolean,
): string | null {
  if (qlab?.input.armed) return qlabPageCopy(locale).consoleLocked;
  // The cloud allows QLab for a show, whatever computer runs it. Where there is no QLab, none will ever lead.
  const isWaiting = isLive && qlab?.platformSupported && qlab.qlabConfigured && qlab.input.follow;
  return isWaiting ? qlabPageCopy(locale).followWaiting : null;
}
