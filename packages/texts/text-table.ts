/** The languages of the user interface, by the codes under which every text table keeps them. */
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

/** What a locale says in place of the English texts. Until it has a text, the English one stands in. */
export type Translation<Texts> = {
  readonly [Key in keyof Texts]?: Texts[Key] extends string | readonly string[]
    ? Texts[Key]
    : Translation<Texts[Key]>;
};

export type Translations<Texts> = {
  readonly [Locale in Exclude<TextLocale, "en">]?: Translation<Texts>;
};

/** The complete texts of every locale. The English record is the very one that the table was made of. */
export type TextTable<Texts> = { readonly [Locale in TextLocale]: Texts };

/** A locale's texts are put together when they are first asked for: a window starts with one language, not 18. */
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
      // A page may look a locale up before it has loaded the translation.
      const get = () => (translations[locale] ? keep(mergeCopy(english, translations[locale])) : english);
      Object.defineProperty(table, locale, { get, enumerable: true, configurable: true });
    }
  }
  return table as TextTable<Texts>;
}

/** The entry under exactly this key: a tag like "constructor" finds nothing. */
export function ownEntry<Value>(table: { readonly [key: string]: Value }, key: string): Value | undefined {
  return Object.hasOwn(table, key) ? table[key] : undefined;
}

/** "pt" for "pt-BR": the part before the first hyphen, as written. */
export function baseLanguage(tag: string): string {
  return tag.split("-", 1)[0] ?? tag;
}

/** The texts of exactly this tag, else of its base language, else English. */
export function lookUp<Texts>(table: TextTable<Texts>, tag: string): Texts {
  return ownEntry(table, tag) ?? ownEntry(table, baseLanguage(tag)) ?? table.en;
}

/** Lays texts over others key by key. A list is taken whole; what is null or absent leaves the text below it. */
export function mergeCopy<Base, Override>(base: Base, override: Override): Base & NonNullable<Override> {
  return merged(base, override) as Base & NonNullable<Override>;
}

function merged(base: unknown, override: unknown): unknown {
  if (override === undefined || override === null) return base;
  if (Array.isArray(base)) return Array.isArray(override) ? override : base;
  if (!isRecord(base) || !isRecord(override)) return override;
  const laidOver = Object.entries(override).map(([key, value]) => [key, merged(ownEntry(base, key), value)]);
  return { ...base, ...Object.fromEntries(laidOver) };
}

/** The paths of the texts that a translation lacks. An empty English text leaves nothing to translate. */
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

/** Neither a text nor a list of texts. */
function isRecord(value: unknown): value is Readonly<Record<string, unknown>> {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}
