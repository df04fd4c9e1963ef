import { textsFor } from "@lanternquill/texts/texts";

/** Texts for the operator that are the same in every window. */
export function projectionOperatorSharedCopy(locale?: string) {
  const { console, projectionWindow } = textsFor(locale?.trim() || "en");
  const { viewersLabel, intermission } = console.header;
  return { viewersLabel, intermission, projectionWindow: projectionWindow.picture };
}
