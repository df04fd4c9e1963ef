import type { Texts } from "./locales/en";
import type { Translations } from "./text-table";

declare global {
  /** Each language's script adds its translation here. */
  var lanternquillTranslations: Translations<Texts> | undefined;
}

globalThis.lanternquillTranslations ??= {};

/** The languages that this page has loaded. Loading all 18 would delay its start. */
export const translations: Translations<Texts> = globalThis.lanternquillTranslations;
