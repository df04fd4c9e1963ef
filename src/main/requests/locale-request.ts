/*
 * Handles the operator's choice of language: it saves the choice first and refreshes the screen
 * only if that worked. A failed save becomes a failed reply, so the request doesn't reject.
 */
import { actionResult } from "../../common/contract/action-result";
import { LOCALE_REQUESTS } from "../../common/contract/requests/show-requests";
import { errorKind } from "../../common/error-kind";
import type { DodazezevUiLocale } from "../../common/ui-locale";
import type { LocalePreference } from "../preferences/locale-preference";
import type { AnswerController } from "./answer";

interface LocaleRequestOptions {
  readonly answer: AnswerController;
  readonly preference: LocalePreference;
  /** Updates every UI string on the screen. */
  readonly onChanged: () => void;
}

/** Answers the controller window when the operator chooses a language. */
export function registerLocaleIpc({ answer, preference, onChanged }: LocaleRequestOptions): void {
  answer(LOCALE_REQUESTS, {
    setLocale: async ({ locale }) => {
      // The save must come first. If it fails, onChanged isn't called, so the screen isn't
      // refreshed for a language that would be lost at the next start.
      if (!(await isSaved(preference, locale))) return actionResult(false, "local_storage_failed");
      onChanged();
      return actionResult(true, "ok");
    },
  });
}

/**
 * Saves the locale and reports the outcome as a boolean. The error goes only to the log.
 */
async function isSaved(preference: LocalePreference, locale: DodazezevUiLocale): Promise<boolean> {
  try {
    await preference.set(locale);
    return true;
  } catch (error) {
    console.warn(`[dodazezev-show] locale-save-failed error=${errorKind(error)}`);
    return false;
  }
}
