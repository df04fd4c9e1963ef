import { textsFor } from "@lanternquill/texts/text-table";
import { type Texts, texts } from "@lanternquill/texts/texts";

export type MenuLabels = Texts["system"]["menu"]["standard"];

export function menuLabels(locale: string): MenuLabels {
  return textsFor(texts, locale).system.menu.standard;
}
