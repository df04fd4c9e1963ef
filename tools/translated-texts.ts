import type { Translations } from "@lanternquill/projection-core/texts/text-table";

type TranslatedTexts = {
  /** Where a translator finds these texts. */
  readonly home: string;
  readonly english: object;
  readonly translations: Translations<object>;
};

/** Every group of texts that has translations: one line for each. */
export const translatedTexts: readonly TranslatedTexts[] = [];
