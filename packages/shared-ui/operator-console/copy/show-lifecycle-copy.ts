import { type Texts, textsFor } from "@lanternquill/texts/texts";

export type ShowLifecycleCopy = Texts["console"]["paging"];

/** Translations for paging through the cues, and for the reasons why a show has to wait. */
export function showLifecycleCopy(locale: string): ShowLifecycleCopy {
  return textsFor(locale).console.paging;
}
