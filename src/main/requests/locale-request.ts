import { actionResult } from "../../common/contract/action-result";
import { DODAZEZEV_IPC } from "../../common/contract/channels";
import { SetLocaleRequestSchema } from "../../common/contract/requests";
import type { DodazezevUiLocale } from "../../common/ui-locale";
import type { Channel, RequestSender } from "../../shell/contract";
import type { LocalePreference } from "../show/locale-preference";

interface LocaleRequestOptions {
  readonly channel: Channel;
  readonly isTrustedController: (sender: RequestSender) => boolean;
  readonly preference: LocalePreference;
  /** Everything on the screen is to speak the new language. */
  readonly onChanged: () => void;
}

/** Answers the controller window when the operator chooses a language. */
export function registerLocaleIpc(options: LocaleRequestOptions): void {
  const { channel, isTrustedController, preference, onChanged } = options;
  channel.handle(DODAZEZEV_IPC.setLocale, (sender, argument) => {
    const request = SetLocaleRequestSchema.safeParse(argument).data;
    if (!isTrustedController(sender) || !request) return actionResult(false, "invalid_request");
    if (!isSaved(preference, request.locale)) return actionResult(false, "local_storage_failed");
    onChanged();
    return actionResult(true, "ok");
  });
}

function isSaved(preference: LocalePreference, locale: DodazezevUiLocale): boolean {
  try {
    preference.set(locale);
    return true;
  } catch {
    return false;
  }
}
