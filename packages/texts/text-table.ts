/** Languages of the user interface, with the codes that all text tables use. */
export const TEXT_LOCALES = [
  "ar",
  "de",
  "en",
  "es",
  "fr",
  "id",
  "it",
  "ja",
  "ko",
  "pl",
  "pt",
  "ru",
  "th",
  "tr",
  "uk",
  "vi",
  "zh-CN",
  "zh-TW",
] as const;

export type TextLocale = (typeof TEXT_LOCALES)[number];

/** Translations of a locale. Missing texts are shown in English. */
export type Translation<Texts> = {
  readonly [Key in keyof Texts]?: Texts[Key] extends string | readonly string[]
    ? Texts[Key]
    : Translation<Texts[Key]>;
};

export type Translations<Texts> = {
  readonly [Locale in Exclude<TextLocale, "en">]?: Translation<Texts>;
};

/** Complete texts of every locale. `en` is the same object from which the table was created. */
export type TextTable<Texts> = { readonly [Locale in TextLocale]: Texts };

/**
 * Creates the table. The texts of a locale are merged when they are first read, because a window only needs one of the
 * 18 languages.
 */
export function textTable<Texts extends object>(
  english: Texts,
  translations: Translations<NoInfer<Texts>>,
): TextTable<Texts> {
  const table = {};
  for (const locale of TEXT_LOCALES) {
    const keep = (texts: Texts) => {
      Object.defineProperty(table, locale, { value: texts, enumerable: true });
      return texts;
    };
    if (locale === "en") keep(english);
    else {
      // A page may read a locale before its translation has loaded, so the English texts are not cached.
      const get = () => (translations[locale] ? keep(mergeCopy(english, translations[locale])) : english);
      Object.defineProperty(table, locale, { get, enumerable: true, configurable: true });
    }
  }
  return table as TextTable<Texts>;
}

/** Returns the entry with exactly this key, ignoring inherited ones such as "constructor". */
export function ownEntry<Value>(table: { readonly [key: string]: Value }, key: string): Value | undefined {
  return Object.hasOwn(table, key) ? table[key] : undefined;
}

/** Returns the part before the first hyphen, such as "pt" for "pt-BR". */
export function baseLanguage(tag: string): string {
  return tag.split("-", 1)[0] ?? tag;
}

/** Returns the texts for exactly this tag, for its base language, or in English. */
export function lookUp<Texts>(table: TextTable<Texts>, tag: string): Texts {
  return ownEntry(table, tag) ?? ownEntry(table, baseLanguage(tag)) ?? table.en;
}

/**
 * Merges two records of texts. Overrides take precedence unless they are null or undefined. Lists are replaced as a
 * whole.
 */
export function mergeCopy<Base, Override>(base: Base, override: Override): Base & NonNullable<Override> {
  return merged(base, override) as Base & NonNullable<Override>;
}

function merged(base: unknown, override: unknown): unknown {
  if (override === undefined || override === null) return base;
  if (Array.isArray(base)) return Array.isArray(override) ? override : base;
  if (!isRecord(base) || !isRecord(override)) return override;
  const overridden = Object.entries(override).map(([key, value]) => [
    key,
    merged(ownEntry(base, key), value),
  ]);
  return { ...base, ...Object.fromEntries(overridden) };
}

/** Returns the paths of missing translations. Empty English texts need none. */
export function missingTexts(english: object, translation: object | undefined): string[] {
  return Object.entries(english).flatMap(([key, text]) => {
    const translated = ownEntry({ ...translation }, key);
    if (isRecord(text)) {
      return missingTexts(text, isRecord(translated) ? translated : undefined).map(
        (path) => `${key}/${path}`,
      );
    }
    return text === "" || translated ? [] : [key];
  });
}

/** False for texts and lists of texts. */
function isRecord(value: unknown): value is Readonly<Record<string, unknown>> {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}
