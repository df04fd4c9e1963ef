import { type AlignedStyle, type DisplaySettings, defaultStyle } from "./display-settings";

/** The style of the captions while it is being edited. */
export type DisplayDraft = {
  /** One to three languages. The first is that of the caption list. */
  readonly languages: readonly string[];
  readonly styles: DisplaySettings;
  /** The language whose style is being edited. */
  readonly edited: string;
};

export function startDisplayDraft(languages: readonly string[], stored: DisplaySettings): DisplayDraft {
  const styles = new Map(stored);
  for (const [slot, language] of languages.entries()) {
    styles.set(language, stored.get(language) ?? defaultStyle(slot, languages.length));
  }
  return { languages, styles, edited: languages[0] ?? "" };
}

export function styleOf({ styles, languages }: DisplayDraft, language: string): AlignedStyle {
  return styles.get(language) ?? defaultStyle(languages.indexOf(language), languages.length);
}

/** An empty text removes the language. If their number changes, all languages get new positions on the canvas. */
export function chooseLanguage(draft: DisplayDraft, slot: number, language: string): DisplayDraft {
  const slots = [...draft.languages];
  slots[slot] = language;
  const languages = [...new Set(slots)].filter(Boolean);
  const isNewNumber = languages.length !== draft.languages.length;
  const styles = new Map(draft.styles);
  for (const [position, chosen] of languages.entries()) {
    const ownPlace = defaultStyle(position, languages.length);
    const style = styles.get(chosen) ?? ownPlace;
    styles.set(chosen, isNewNumber ? { ...style, ...placeOf(ownPlace) } : style);
  }
  const edited = languages.includes(draft.edited) ? draft.edited : (languages[0] ?? "");
  return { languages, styles, edited };
}

/** The size of the canvas is the same for all languages. */
export function editStyle(draft: DisplayDraft, change: Partial<AlignedStyle>): DisplayDraft {
  const isForAll = "canvasWidth" in change || "canvasHeight" in change;
  const styles = new Map(
    [...draft.styles].map(([language, style]) => [
      language,
      isForAll || language === draft.edited ? { ...style, ...change } : style,
    ]),
  );
  return { ...draft, styles };
}

export function resetPosition(draft: DisplayDraft): DisplayDraft {
  const { languages, edited } = draft;
  return editStyle(draft, placeOf(defaultStyle(languages.indexOf(edited), languages.length)));
}

function placeOf({ horizontalPercent, verticalPercent }: AlignedStyle) {
  return { horizontalPercent, verticalPercent };
}
