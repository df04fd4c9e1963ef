import { projectionOperatorSharedCopy } from "@lanternquill/projection-core/operator/shared-copy";
import {
  baseLanguage,
  ownEntry,
  TEXT_LOCALES,
  type TextLocale,
  type Translation,
} from "@lanternquill/texts/text-table";
import { cachedTexts, type Texts, textsFor } from "@lanternquill/texts/texts";
import { translations } from "@lanternquill/texts/translations";
import { phoneControlCopy } from "./phone-control-copy";
import { nativeCopyPlatform, platformDisplayCopy } from "./platform-wording";
import { dodazezevShellCopy, previewModeCopy } from "./shell-copy";
import { windowsAuthCopy } from "./sign-in-messages";
import { softwareUpdateCopy } from "./software-update-copy";

export type DodazezevCopy = Readonly<ReturnType<typeof buildCopy>>;

const copiesByPlatform = new Map<string, (locale: string) => DodazezevCopy>();

/**
 * Returns the texts that both pages and the main process share, as a flat record for the locale and the platform. The
 * records are cached, because a page calls this some thirty times for each update.
 */
export function dodazezevCopy(locale: string, platform = nativeCopyPlatform()): DodazezevCopy {
  const copyOf = copiesByPlatform.get(platform) ?? cachedTexts((tag) => buildCopy(tag, platform));
  copiesByPlatform.set(platform, copyOf);
  return copyOf(locale);
}

function buildCopy(locale: string, platform: string) {
  const selected = selectedLocale(locale);
  const { common, console, showList, projectorSettings, outputs, qlab } = textsFor(selected);
  const { shared, readiness } = projectorSettings;
  return platformDisplayCopy(
    mergeAll(
      common,
      showList.page,
      showList.account,
      showList.cloudShows,
      outputs.windows,
      outputs.problems,
      phoneControlCopy(selected),
      softwareUpdateCopy(selected),
      console.quitting,
      console.state,
      console.shortcuts,
      readiness,
      // The panel and the dialog both have a text for a failed update. Here the panel's takes precedence.
      additionalLocaleCopy(selected)?.updates?.panel ?? {},
      dodazezevShellCopy(selected),
      previewModeCopy(locale),
      projectionOperatorSharedCopy(locale),
      {
        cancelSignIn: common.cancel,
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

/** Merges the records. Later ones take precedence. An object literal with this many spreads is 20 times slower. */
function mergeAll<Records extends readonly object[]>(...records: Records): AllOf<Records[number]> {
  return Object.assign({}, ...records);
}

type AllOf<Union> = (Union extends unknown ? (one: Union) => void : never) extends (all: infer All) => void
  ? All
  : never;

/** Finds a locale by the exact tag or by its language. Callers normally pass a resolved locale. */
function selectedLocale(tag: string): TextLocale {
  const named = (name: string) => TEXT_LOCALES.find((locale) => locale === name);
  return named(tag) ?? named(baseLanguage(tag)) ?? "en";
}

/** Returns a translation without the English texts for missing entries. Undefined for Chinese. */
export function additionalLocaleCopy(locale: string): Translation<Texts> | undefined {
  const language = baseLanguage(locale);
  return language === "zh" ? undefined : (ownEntry(translations, locale) ?? ownEntry(translations, language));
}
