import { type Texts, textsFor } from "@lanternquill/texts/texts";
import type { DodazezevSnapshot } from "../contract/controller-snapshot";
import { resolveDodazezevUiLocale } from "../ui-locale";
import { platformDisplayCopy } from "./platform-wording";

export function phoneControlCopy(locale: string): Texts["console"]["phones"] {
  return textsFor(locale).console.phones;
}

export function goLiveAdmissionCopy(locale: string): Texts["console"]["startPerformance"] {
  return platformDisplayCopy(textsFor(resolveDodazezevUiLocale(locale)).console.startPerformance);
}

export function audienceLinkCopy(locale: string) {
  const { common, console } = textsFor(resolveDodazezevUiLocale(locale));
  return { ...console.audienceLink, retry: common.retry };
}

/** While a show is locked, the phones can only be reconnected if the cloud is available and the show is ready. */
export function isPhoneControlRecoveryDisabled({
  dozAccess,
  cloudStatus,
  localStatus,
}: Pick<DodazezevSnapshot, "dozAccess" | "cloudStatus" | "localStatus">): boolean {
  return dozAccess === "locked" && (cloudStatus !== "connected" || localStatus !== "ready");
}
