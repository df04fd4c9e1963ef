import { textsFor } from "@lanternquill/projection-core/texts/text-table";
import { texts } from "./texts";

export type ShowLifecycleCopy = (typeof texts.en)["showLifecycle"];

/** The texts about paging through the cues and about what a show waits for. */
export function showLifecycleCopy(locale: string): ShowLifecycleCopy {
  return textsFor(texts, locale).showLifecycle;
}
