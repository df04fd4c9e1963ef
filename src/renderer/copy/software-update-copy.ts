import { textsFor } from "@lanternquill/projection-core/texts/text-table";
import { texts } from "./texts";

/** The texts of the update panel and of its dialog. Both word a failed update; the dialog's words win. */
export function softwareUpdateCopy(locale: string) {
  const { softwareUpdates, softwareUpdatePrompts } = textsFor(texts, locale);
  return { ...softwareUpdates, ...softwareUpdatePrompts };
}
