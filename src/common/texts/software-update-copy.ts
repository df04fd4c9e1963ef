import { textsFor } from "@lanternquill/texts/texts";

/** The texts of the update panel and of its dialog. Both word a failed update; the dialog's words win. */
export function softwareUpdateCopy(locale: string) {
  const { panel, prompts } = textsFor(locale).updates;
  return { ...panel, ...prompts };
}
