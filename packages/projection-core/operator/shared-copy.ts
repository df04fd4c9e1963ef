import { textsFor } from "@lanternquill/texts/texts";

/** The operator's words that read the same in every window. */
export function projectionOperatorSharedCopy(locale?: string) {
  const { console, projectionWindow } = textsFor(locale?.trim() || "en");
  const { viewersLabel, intermission } = console.header;
  return { viewersLabel, intermission, projectionWindow: projectionWindow.picture };
}
