import { textsFor } from "@lanternquill/projection-core/texts/text-table";
import type { DodazezevSnapshot } from "../../common/contract/controller-snapshot";
import { resolveDodazezevUiLocale } from "../../common/ui-locale";
import type { Texts } from "./locales/en";
import { texts } from "./texts";

export function phoneControlCopy(locale: string): Texts["phoneControl"] {
  return textsFor(texts, locale).phoneControl;
}

export function goLiveAdmissionCopy(locale: string): Texts["goLiveAdmission"] {
  return texts[resolveDodazezevUiLocale(locale)].goLiveAdmission;
}

export function audienceLinkCopy(locale: string): Texts["audienceLink"] {
  return texts[resolveDodazezevUiLocale(locale)].audienceLink;
}

/** While a show is locked, its phones can be reached only with the cloud and a show that is ready. */
export function isPhoneControlRecoveryDisabled({
  dozAccess,
  cloudStatus,
  localStatus,
}: Pick<DodazezevSnapshot, "dozAccess" | "cloudStatus" | "localStatus">): boolean {
  return dozAccess === "locked" && (cloudStatus !== "connected" || localStatus !== "ready");
}
