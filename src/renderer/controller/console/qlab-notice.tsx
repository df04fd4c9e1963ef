import type { QlabWorkspaceSnapshot } from "../../../common/qlab/window-contract";
import { qlabPageCopy } from "../../../common/texts/qlab-page-copy";

type QlabNoticeProps = {
  readonly qlab: QlabWorkspaceSnapshot | null;
  readonly locale: string;
  readonly isLive: boolean;
};

/** Notice above the console of a live show that QLab controls or is about to control. */
export function QlabNotice({ qlab, locale, isLive }: QlabNoticeProps) {
  const notice = qlabNotice(qlab, locale, isLive);
  if (notice === null) return null;
  return (
    <p id="qlab-console-lock" role="status">
      {notice}
    </p>
  );
}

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
