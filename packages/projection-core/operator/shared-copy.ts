import { textsFor } from "../texts/text-table";
import { texts } from "../texts/texts";

export type ProjectionOperatorSharedCopy = Readonly<ReturnType<typeof projectionOperatorSharedCopy>>;

/** The operator's words that read the same in every window. */
export function projectionOperatorSharedCopy(locale?: string) {
  const { operator, projectionWindow } = textsFor(texts, locale?.trim() || "en");
  return { ...operator, projectionWindow };
}
