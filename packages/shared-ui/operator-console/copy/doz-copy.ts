import { projectionOperatorSharedCopy } from "@lanternquill/projection-core/operator/shared-copy";
import { projectionSettingsSharedCopy } from "@lanternquill/projection-core/settings/projection-settings-copy";
import { mergeCopy } from "@lanternquill/projection-core/texts/text-table";
import { type DozLocale, normalizeDozCopyLocale } from "./doz-locale";
import { texts } from "./texts";

/** The operator console's texts in one language. */
export type DozCopy = Readonly<ReturnType<typeof buildCopy>>;

const copyCache = new Map<DozLocale, DozCopy>();

/** The same record for every call that asks for the same language. Callers only read it. */
export function getDozCopy(language: unknown = "en"): DozCopy {
  const locale = normalizeDozCopyLocale(language);
  const copy = copyCache.get(locale) ?? buildCopy(locale);
  copyCache.set(locale, copy);
  return copy;
}

function buildCopy(locale: DozLocale) {
  return { projectionV1: mergeCopy(texts[locale].catalogue, sharedTexts(locale)) };
}

/** What the console calls as every other window does, in the places where its components look for it. */
function sharedTexts(locale: DozLocale) {
  const { viewersLabel, intermission, projectionWindow } = projectionOperatorSharedCopy(locale);
  const { summary, languageLocked, actions, recovery, ...settings } = projectionSettingsSharedCopy(locale);
  return {
    projectionWindow,
    operatorShell: { header: { viewersLabel, intermission } },
    projectionSetup: {
      ...settings,
      subtitle: summary,
      help: { languageLocked },
      actions: {
        ...actions,
        backWithoutSaving: recovery.backWithoutSaving,
        backWithoutProjectorReady: recovery.backWithoutProjectorReady,
        savingBackToConsole: recovery.savingBackToConsole,
      },
      tooltips: {
        backWithoutSaving: recovery.backWithoutSavingTooltip,
        backWithoutProjectorReady: recovery.backWithoutProjectorReadyTooltip,
      },
      statusMessages: {
        returnWithoutSavingAvailable: recovery.returnWithoutSavingAvailable,
        projectorNotReadyStayInSettings: recovery.projectorNotReadyStayInSettings,
      },
    },
  };
}
