import { fillText } from "@lanternquill/texts/fill-text";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { dodazezevCopy } from "../../../common/texts/dodazezev-copy";
import { showEntryCopy } from "../../../common/texts/show-list-copy";

/** Message that a show is in use, so no other one can be opened. Null if none is. */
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
