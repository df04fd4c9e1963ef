/*
 * Picks the labels of the standard menus from a locale's texts.
 */
import { type Texts, textsFor } from "@lanternquill/texts/texts";

export type MenuLabels = Texts["system"]["menu"]["standard"];

export function menuLabels(locale: string): MenuLabels {
  return textsFor(locale).system.menu.standard;
}
