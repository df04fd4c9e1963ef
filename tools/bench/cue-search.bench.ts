/*
 * Measures searching and paging through a show of 100,000 generated cues, both for the console's
 * search and for QLab's caption library. All measurements share one array of cues, so their order
 * matters: the first search has to come before everything else. Searches are judged by their
 * slowest run, QLab's page by its median, and the remaining figures have no aim.
 */
import type { ShowPackageCueV1 } from "@lanternquill/projection-core/show-package/documents";
import { queryQlabCueLibrary } from "../../src/main/qlab/cue-library";
import { searchPreparedCues } from "../../src/main/show/cue-search/cue-search";
import { type BenchRow, compared, median } from "./bench-row";

const CUE_COUNT = 100_000;
const SEARCH_AIM_MS = 20;
const REPEATS = 15;
const FRAME_MS = 16;

export const cueSearchBench = { name: "Cue search", run };

async function run(): Promise<BenchRow[]> {
  const cues = showOf(CUE_COUNT);
  const search = (query: string) => searchPreparedCues({ cues, language: "en", query });

  // Timed before any other use of these cues, since later searches could profit from work already
  // done for them.
  const firstMs = timeOf(() => search("the first search"));
  // `finds` is the least number of hits, except that 0 means exactly none. The queries without
  // hits are there because a search can't stop early when it never fills its result. No generated
  // English word or role contains a "z", so "ez" can't match.
  const queries = [
    { what: "the last cue's number", query: String(CUE_COUNT), finds: 1 },
    { what: "a frequent word", query: "the", finds: 50 },
    { what: "one letter", query: "e", finds: 50 },
    { what: "frequent words that never meet", query: "the there the lord who", finds: 0 },
    { what: "two letters that never meet", query: "ez", finds: 0 },
    { what: "a Chinese word", query: "天地玄黄", finds: 0 },
  ];
  const searches = queries.map(({ what, query, finds }): BenchRow => {
    const slowestMs = slowestOf(() => {
      const { length } = search(query);
      if (finds === 0 ? length !== 0 : length < finds) throw new Error(`"${query}" found ${length} cues.`);
    });
    return {
      figure: `Search for ${what}, slowest of ${REPEATS}`,
      measured: `${slowestMs.toFixed(1)} ms`,
      aim: `below ${SEARCH_AIM_MS} ms`,
      met: slowestMs < SEARCH_AIM_MS,
    };
  });

  // The last page of the show, from offset 99,000, so a search that walks from the start has the
  // longest way.
  const pageMs = slowestOf(() =>
    searchPreparedCues({
      cues,
      language: "en",
      query: "",
      window: { offset: CUE_COUNT - 1000, limit: 1000 },
    }),
  );
  const library = {
    packageId: "show",
    sourceRevisionId: "revision",
    cues,
    accessibilityLineIds: new Set<string>(),
  };
  // The French texts are made of the same English words, so "the" is frequent in them as well. The
  // page starts at offset 50,000, halfway through the show.
  const timesOfPage = (query: string) => {
    const wanted = { packageId: "show", language: "fr", query, stageDirectionMode: "skip" } as const;
    const read = () => queryQlabCueLibrary(library, { ...wanted, offset: CUE_COUNT / 2, limit: 200 });
    return Array.from({ length: REPEATS }, () => timeOf(read));
  };
  const libraryMs = median(timesOfPage(""));
  return [
    { figure: "First search of a show", measured: `${firstMs.toFixed(0)} ms`, aim: "none", met: null },
    ...searches,
    {
      figure: "Page of 200 captions for QLab",
      measured: `${libraryMs.toFixed(1)} ms`,
      aim: `below ${FRAME_MS} ms`,
      met: libraryMs < FRAME_MS,
    },
    compared("The same, of those with a frequent word", `${median(timesOfPage("the")).toFixed(1)} ms`),
    { figure: "Page of 1,000 cues", measured: `${pageMs.toFixed(1)} ms`, aim: "none", met: null },
  ];
}

/**
 * For synchronous work only: a promise would not be awaited, and the time would end too early.
 */
function timeOf(work: () => void): number {
  const startedAt = performance.now();
  work();
  return performance.now() - startedAt;
}

function slowestOf(work: () => void): number {
  return Math.max(...Array.from({ length: REPEATS }, () => timeOf(work)));
}

const WORDS =
  "the a of to and in that lord king night ghost speak father sword heaven earth sweet prince answer watch who there is my hath this not with thou shall be more england denmark castle fortune honour noble".split(
    " ",
  );
/**
 * pick() takes single UTF-16 units from this string, which works because each of these characters
 * is exactly one unit.
 */
const CHARACTERS =
  "天地玄黄宇宙洪荒日月盈昃辰宿列张寒来暑往秋收冬藏闰余成岁律吕调阳云腾致雨露结为霜金生丽水玉出昆冈";

/** Lines of common length in three languages, the same in every run. */
function showOf(cueCount: number): ShowPackageCueV1[] {
  // All picks share this seed, so adding, removing or reordering one changes every text after it,
  // and with them the hits of the queries.
  let seed = 1;
  const pick = <Item>(items: ArrayLike<Item>): Item => {
    // Math.imul keeps the low 32 bits exact, where an ordinary product could exceed what a number
    // holds precisely. The mask clears the sign, so the seed is never negative.
    seed = (Math.imul(seed, 1_103_515_245) + 12_345) & 0x7fffffff;
    // Skips the lowest 8 bits, which repeat after short periods in such a generator. The first
    // seed is 1,103,527,590; shifted, it is 4,310,654, and modulo the 38 words it gives 10, so the
    // first line begins with "ghost".
    return items[(seed >>> 8) % items.length] as Item;
  };
  const sentence = (length: number) => Array.from({ length }, () => pick(WORDS)).join(" ");
  return Array.from({ length: cueCount }, (_, sequence) => ({
    lineId: `line-${sequence}`,
    sequence,
    cueNumber: String(sequence + 1),
    sourceRevisionId: "revision-1",
    sourceLanguage: "en",
    texts: {
      en: sentence(12),
      fr: sentence(13),
      "zh-TW": Array.from({ length: 20 }, () => pick(CHARACTERS)).join(""),
    },
    roleLabel: pick(["Hamlet", "Horatio", "Gertrude"]),
    kind: "dialogue",
  }));
}
