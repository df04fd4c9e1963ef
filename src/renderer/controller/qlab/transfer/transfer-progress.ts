import { formatQlabCopy, qlabPageCopy } from "../../../../common/texts/qlab-page-copy";
import type { QlabView } from "../page-view";

type TransferProgress = {
  readonly label: string;
  readonly total: number;
  readonly completed: number;
  /** Whether the bar shows the progress. Otherwise it only shows activity. */
  readonly isMeasured: boolean;
};

/** Describes the current work in QLab, or returns null. */
export function presentTransfer({
  locale,
  contextLocked,
  cancelling,
  qlab,
}: QlabView): TransferProgress | null {
  if (!contextLocked) return null;
  const copy = qlabPageCopy(locale);
  const { phase = undefined, total = 0, completed = 0 } = qlab?.authoringProgress ?? {};
  const isFinishing = total > 0 && completed === total;
  const isChecking = phase === "checking" || !qlab?.authoringProgress;

  let label = copy.transferWorking;
  if (cancelling) label = copy.transferCancelling;
  else if (isFinishing) label = copy.transferFinishing;
  else if (isChecking) label = copy.checking;
  else if (phase === "verifying") label = formatQlabCopy(copy.verifying, { n: total });
  return { label, total, completed, isMeasured: total > 0 && !isFinishing && !cancelling && !isChecking };
}
