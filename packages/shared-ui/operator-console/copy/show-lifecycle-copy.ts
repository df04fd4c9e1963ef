import { textsFor } from "@lanternquill/texts/text-table";
import { texts } from "@lanternquill/texts/texts";

export type ShowLifecycleCopy = (typeof texts.en)["console"]["paging"];

/** The texts about paging through the cues and about what a show waits for. */
export function showLifecycleCopy(locale: string): ShowLifecycleCopy {
  return textsFor(texts, locale).console.paging;
}
