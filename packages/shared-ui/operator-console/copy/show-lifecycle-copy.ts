import { type Texts, textsFor } from "@lanternquill/texts/texts";

export type ShowLifecycleCopy = Texts["console"]["paging"];

/** The texts about paging through the cues and about what a show waits for. */
export function showLifecycleCopy(locale: string): ShowLifecycleCopy {
  return textsFor(locale).console.paging;
}
