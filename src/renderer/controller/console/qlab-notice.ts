import type { QlabWorkspaceSnapshot } from "../../../common/qlab/window-contract";
import { qlabPageCopy } from "../../../common/texts/qlab-page-copy";

/** Notice above the console of a live show that QLab controls or is about to control. */
export function qlabNotice(
  qlab: QlabWorkspaceSnapshot | null,
  locale: string,
  isLive: boolean,
): string | null {
  if (qlab?.input.armed) return qlabPageCopy(locale).consoleLocked;
  // The cloud allows QLab for the show on any computer, but only a Mac can run it.
  const isWaiting = isLive && qlab?.platformSupported && qlab.qlabConfigured && qlab.input.follow;
  return isWaiting ? qlabPageCopy(locale).followWaiting : null;
}
