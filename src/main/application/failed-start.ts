import { printForDevelopers } from "../../common/error-kind";
import { nativeUiCopy } from "../../common/texts/native-copy";
import { DODAZEZEV_WINDOW_TITLE } from "../../common/texts/platform-wording";
import type { Shell } from "../../shell/contract";

/**
 * Tells the operator that the program can't start. The code only names the stage, because the error's message may
 * contain private text.
 */
export async function reportFailedStart(
  { dialogs }: Pick<Shell, "dialogs">,
  code: string,
  locale: string,
  error?: unknown,
  explanation = "",
): Promise<void> {
  console.error(`[dodazezev-startup] ${code}`);
  if (error !== undefined) printForDevelopers(error);
  const text = explanation + nativeUiCopy(locale).startupFailed.replace("{code}", code);
  // The caller ends the program even if the message can't be shown.
  await dialogs.errorBox(DODAZEZEV_WINDOW_TITLE, text).catch(() => undefined);
}
