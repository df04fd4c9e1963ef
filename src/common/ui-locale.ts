import { TEXT_LOCALES } from "@lanternquill/texts/text-table";
import * as z from "zod";

export const DODAZEZEV_UI_LOCALES = TEXT_LOCALES;

export const DodazezevUiLocaleSchema = z.enum(DODAZEZEV_UI_LOCALES);

export type DodazezevUiLocale = z.infer<typeof DodazezevUiLocaleSchema>;

const TRADITIONAL_CHINESE = /^(?:zh-(?:hant|tw|hk|mo)|yue(?:-|$)|zh$)/;
const SIMPLIFIED_CHINESE = /^zh-(?:hans|cn|sg)/;

/** Returns the locale of the user interface for any language tag. */
export function resolveDodazezevUiLocale(languageTag: string): DodazezevUiLocale {
  const tag = languageTag.trim().replaceAll("_", "-");
  if (isUiLocale(tag)) return tag;
  // The first subtag after "zh" decides the script. For example, zh-Hant-CN uses Traditional characters.
  const lowerCased = tag.toLowerCase();
  if (TRADITIONAL_CHINESE.test(lowerCased)) return "zh-TW";
  if (SIMPLIFIED_CHINESE.test(lowerCased)) return "zh-CN";
  const [baseLanguage = ""] = tag.split("-", 1);
  return isUiLocale(baseLanguage) ? baseLanguage : "en";
}

function isUiLocale(tag: string): tag is DodazezevUiLocale {
  return DodazezevUiLocaleSchema.safeParse(tag).success;
}
