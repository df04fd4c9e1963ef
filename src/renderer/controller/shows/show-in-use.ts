import { fillText } from "@lanternquill/texts/fill-text";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { dodazezevCopy } from "../../../common/texts/dodazezev-copy";
import { showEntryCopy } from "../../../common/texts/show-list-copy";

/** Says which show is in use, and so keeps the others closed; null when none is. */
export function showInUse(snapshot: DodazezevSnapshot): string | null {
  const { locale, phase, package: activePackage, projection, cloudEnd } = snapshot;
  if (!activePackage) return null;
  const copy = dodazezevCopy(locale);
  const entryCopy = showEntryCopy(locale);
  const show = activePackage.showName ?? copy.untitledShow;
  if (phase === "live") return fillText(entryCopy.liveSwitchHint, { show });
  if (projection.open) return fillText(entryCopy.outputSwitchHint, { show });
  return cloudEnd.retryAvailable ? `${show} · ${copy.endShowRecoveryWarning}` : null;
}
