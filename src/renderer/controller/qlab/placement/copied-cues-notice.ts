import { colon } from "@lanternquill/texts/colon";
import type { QlabWorkspaceSnapshot } from "../../../../common/qlab/window-contract";
import { qlabPageCopy } from "../../../../common/texts/qlab-page-copy";

/** Names the captions that are in QLab more than once. Returns null if there are none. */
export function copiedCuesNotice(
  { copiedCues }: Pick<QlabWorkspaceSnapshot, "copiedCues">,
  locale: string,
): string | null {
  if (copiedCues.length === 0) return null;
  return `${qlabPageCopy(locale).statusDuplicate}${colon(locale)} ${copiedCues.join(", ")}`;
}
