const segmenters = new Map<string, Intl.Segmenter>();

/** The segmenter is created when it is first needed. Otherwise it would delay every start by 10 ms. */
export function segmenterFor(language: string, granularity: "grapheme" | "word"): Intl.Segmenter {
  const key = `${language} ${granularity}`;
  const segmenter = segmenters.get(key) ?? new Intl.Segmenter(language, { granularity });
  segmenters.set(key, segmenter);
  return segmenter;
}
