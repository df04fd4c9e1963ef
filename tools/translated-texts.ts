import { en as shared } from "@lanternquill/projection-core/texts/locales/en";
import type { TextLocale, Translations } from "@lanternquill/projection-core/texts/text-table";
import { translations as sharedTranslations } from "@lanternquill/projection-core/texts/texts";
import { en as operatorConsole } from "@lanternquill/shared-ui/operator-console/copy/locales/en";
import { translations as consoleTranslations } from "@lanternquill/shared-ui/operator-console/copy/texts";
import { en as native } from "../src/common/texts/locales/en";
import { translations as nativeTranslations } from "../src/common/texts/texts";
import { en as pages } from "../src/renderer/copy/locales/en";
import { translations as pageTranslations } from "../src/renderer/copy/texts";

type TranslatedTexts = {
  /** Each language has its file in this folder. */
  readonly folder: string;
  readonly english: object;
  readonly translations: Translations<object>;
  /** The sections that only these languages say themselves. All others show them in English. */
  readonly onlyIn?: { readonly [section: string]: readonly TextLocale[] };
};

/** Every text that a person reads in their own language. */
export const translatedTexts: readonly TranslatedTexts[] = [
  {
    folder: "packages/projection-core/texts/locales",
    english: shared,
    translations: sharedTranslations,
  },
  {
    folder: "packages/shared-ui/operator-console/copy/locales",
    english: operatorConsole,
    translations: consoleTranslations,
  },
  {
    folder: "src/common/texts/locales",
    english: native,
    translations: nativeTranslations,
  },
  {
    folder: "src/renderer/copy/locales",
    english: pages,
    translations: pageTranslations,
    onlyIn: { expiredCopy: ["zh-CN", "zh-TW"] },
  },
];
