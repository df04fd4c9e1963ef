/*
 * Assembles the console's translations for one language from its own text tables and from texts
 * shared with other windows. A request is first reduced to a supported locale, and the merged
 * record is then built or taken from the cache. Components read the result under keys that differ
 * in places from those of the sources, so the renaming is done here.
 */
import { projectionOperatorSharedCopy } from "@lanternquill/projection-core/operator/shared-copy";
import { projectionSettingsSharedCopy } from "@lanternquill/projection-core/settings/projection-settings-copy";
import { mergeCopy } from "@lanternquill/texts/text-table";
import { cachedTexts, textsFor } from "@lanternquill/texts/texts";
import { normalizeDozCopyLocale } from "./doz-locale";

/** Translations of the operator console in one language. */
export type DozCopy = Readonly<ReturnType<typeof buildCopy>>;

/**
 * Builds the record for a locale once and then reuses it. The provider relies on this identity to
 * keep its context value stable.
 */
const copyOf = cachedTexts(buildCopy);

/** Returns a shared record for each language, so callers must not change it. */
export function getDozCopy(language: unknown = "en"): DozCopy {
  // Normalizing first lets "de" and " DE " share one cache entry.
  return copyOf(normalizeDozCopyLocale(language));
}

function buildCopy(locale: string) {
  // This `console` is the table of console texts and hides the global one, so nothing can be
  // logged with it in this function.
  const { console, projectorSettings } = textsFor(locale);
  const { header, cuePanel, previewPanel, controlBar, subtitleUpdates, runtime } = console;
  const ownTexts = {
    operatorShell: { header, cuePanel, previewPanel, controlChannelBar: controlBar },
    projectionSetup: projectorSettings.editor,
    subtitleUpdates,
    runtime,
  };
  // The two records overlap, for example in operatorShell.header, so they have to be merged in
  // depth: a plain spread would replace the whole header with the two shared entries.
  return { projectionV1: mergeCopy(ownTexts, sharedTexts(locale)) };
}

/** Translations that the console shares with other windows, under the keys that its components use. */
function sharedTexts(locale: string) {
  const { viewersLabel, intermission, projectionWindow } = projectionOperatorSharedCopy(locale);
  // The named groups are moved to other keys below, and `settings` passes the rest on unchanged.
  // The summary becomes the subtitle, for example, and the recovery texts are divided among
  // actions, tooltips and status messages.
  const { summary, languageLocked, actions, recovery, ...settings } = projectionSettingsSharedCopy(locale);
  const { cancel, retry, skipStageDirections, hideCharacterNames } = textsFor(locale).common;
  const cueOptions = { skipStageDirections, hideCharacterNames };
  return {
    projectionWindow,
    operatorShell: { header: { viewersLabel, intermission }, controlChannelBar: cueOptions },
    subtitleUpdates: { cancel, retry },
    projectionSetup: {
      ...settings,
      subtitle: summary,
      help: { languageLocked },
      actions: {
        ...actions,
        ...cueOptions,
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
