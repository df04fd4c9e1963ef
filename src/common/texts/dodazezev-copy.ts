import { projectionOperatorSharedCopy } from "@lanternquill/projection-core/operator/shared-copy";
import {
  baseLanguage,
  ownEntry,
  TEXT_LOCALES,
  type TextLocale,
  type Translation,
} from "@lanternquill/texts/text-table";
import { type Texts, textsFor } from "@lanternquill/texts/texts";
import { translations } from "@lanternquill/texts/translations";
import { phoneControlCopy } from "./phone-control-copy";
import { nativeCopyPlatform, platformDisplayCopy } from "./platform-wording";
import { dodazezevShellCopy, previewModeCopy } from "./shell-copy";
import { windowsAuthCopy } from "./sign-in-messages";
import { softwareUpdateCopy } from "./software-update-copy";

export type DodazezevCopy = Readonly<ReturnType<typeof buildCopy>>;

const copyCache = new Map<string, DodazezevCopy>();

/**
 * The texts that both pages and the main process share, in one flat record for the locale and the platform. A page
 * asks for them some thirty times at each drawing, so the record is built once.
 */
export function dodazezevCopy(locale: string, platform = nativeCopyPlatform()): DodazezevCopy {
  const key = `${platform} ${locale}`;
  const copy = copyCache.get(key) ?? buildCopy(locale, platform);
  copyCache.set(key, copy);
  return copy;
}

function buildCopy(locale: string, platform: string) {
  const selected = selectedLocale(locale);
  const { console, showList, projectorSettings, qlab } = textsFor(selected);
  const { shared, outputs, readiness } = projectorSettings;
  return platformDisplayCopy(
    laidOver(
      showList.page,
      showList.account,
      showList.cloudShows,
      outputs,
      phoneControlCopy(selected),
      softwareUpdateCopy(selected),
      console.safety,
      console.state,
      console.shortcuts,
      readiness,
      // Here the panel's words for a failed update win over those of its dialog.
      additionalLocaleCopy(selected)?.updates?.panel ?? {},
      dodazezevShellCopy(selected),
      previewModeCopy(locale),
      projectionOperatorSharedCopy(locale),
      {
        screenA: shared.screenLabels.a,
        screenB: shared.screenLabels.b,
        screenC: shared.screenLabels.c,
        endShow: console.header.endShow,
        lineLabel: console.controlBar.lineLabel,
        previousCue: console.controlBar.previousTitle,
        blackout: console.controlBar.blackout,
        qlabConsoleLocked: qlab.page.consoleLocked,
        memoryOnly: windowsAuthCopy(locale, platform)?.memoryOnly ?? showList.account.memoryOnly,
      },
    ),
    platform,
  );
}

/** One record of all keys, the later ones over the earlier. A literal with so many spreads takes 20 times as long. */
function laidOver<Records extends readonly object[]>(...records: Records): AllOf<Records[number]> {
  return Object.assign({}, ...records);
}

type AllOf<Union> = (Union extends unknown ? (one: Union) => void : never) extends (all: infer All) => void
  ? All
  : never;

/** Callers pass a resolved locale; any other tag goes by its exact form, then by its language. */
function selectedLocale(tag: string): TextLocale {
  const named = (name: string) => TEXT_LOCALES.find((locale) => locale === name);
  return named(tag) ?? named(baseLanguage(tag)) ?? "en";
}

/** The translation into a language other than Chinese, without the English texts that fill its gaps. */
export function additionalLocaleCopy(locale: string): Translation<Texts> | undefined {
  const language = baseLanguage(locale);
  return language === "zh" ? undefined : (ownEntry(translations, locale) ?? ownEntry(translations, language));
}
