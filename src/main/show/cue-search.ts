/*
 * Answers the controller's cue search with rows that are ready to display. A query goes through a
 * search index to cue positions, while a blank one reads a page straight from the list; both end
 * in the same conversion to rows. Index and sound lines are remembered in weak maps under the list
 * or payload object they came from, so they are freed with the show.
 */
import type { ProjectionPayload } from "@lanternquill/projection-core/captions/payload";
import {
  formatAccessibilityCaption,
  isAccessibilityCaptionLine,
} from "@lanternquill/projection-core/captions/stage-direction";
import type { ShowPackageCueV1 } from "@lanternquill/projection-core/show-package/documents";
import type { CueSearchResult, CueSearchWindow } from "../../common/contract/cue-search";
import { buildCueSearchIndex, type CueSearchIndex, findCueIndexes } from "./cue-search-index";
import { boundedSnippet, displayText, normalizeSearchValue } from "./cue-search-text";

export const CUE_SEARCH_RESULT_LIMIT = 50;
/** The default and the largest page of a timeline read. */
export const CUE_TIMELINE_RESULT_LIMIT = 1000;

export type CueSearch = {
  /** A show's own list, which is never changed, only replaced: what was worked out for it is kept. */
  readonly cues: readonly ShowPackageCueV1[];
  readonly language: string;
  readonly query: string;
  readonly window?: CueSearchWindow | undefined;
  /**
   * If this is missing, no cue is treated as a sound or music.
   */
  readonly accessibilityLineIds?: ReadonlySet<string> | undefined;
};

/** Searches the cues for the query, or reads a page of them in show order when the query is blank. */
export function searchPreparedCues({
  cues,
  language,
  query,
  window,
  accessibilityLineIds,
}: CueSearch): CueSearchResult[] {
  const toRow = (cue: ShowPackageCueV1) =>
    presentCue(cue, language, accessibilityLineIds?.has(cue.lineId) ?? false);

  // Normalized before the test for blank, so the choice between search and page depends on what is
  // left to look for.
  const sought = normalizeSearchValue(query);
  if (sought === "") {
    const offset = window?.offset ?? 0;
    // A request can lower the limit but not raise it: 200 stays 200, 5000 becomes 1000. An offset
    // past the end gives an empty page.
    const limit = Math.min(window?.limit ?? CUE_TIMELINE_RESULT_LIMIT, CUE_TIMELINE_RESULT_LIMIT);
    return cues.slice(offset, offset + limit).map(toRow);
  }
  const found = findCueIndexes(indexOf(cues, language), sought, CUE_SEARCH_RESULT_LIMIT);
  // Keeps the order of the matches, which needn't be show order. A position without a cue is
  // dropped.
  return found.flatMap((index) => cues[index] ?? []).map(toRow);
}

/**
 * A sound or music line loses its role and is formatted before it is shortened, so the added
 * characters count towards the length of the snippet.
 */
function presentCue(
  cue: ShowPackageCueV1,
  language: string,
  isAccessibilityCaption: boolean,
): CueSearchResult {
  const text = displayText(cue, language);
  return {
    lineId: cue.lineId,
    sequence: cue.sequence,
    cueNumber: cue.cueNumber,
    roleLabel: isAccessibilityCaption ? null : cue.roleLabel,
    text: boundedSnippet(isAccessibilityCaption ? formatAccessibilityCaption(text) : text),
    isStageDirection: cue.kind === "stage_direction",
    isAccessibilityCaption,
  };
}

/**
 * Holds one index per list, that of the language used last. Switching from "en" to "de" and back
 * builds it three times.
 */
const indexes = new WeakMap<readonly ShowPackageCueV1[], { language: string; index: CueSearchIndex }>();

function indexOf(cues: readonly ShowPackageCueV1[], language: string): CueSearchIndex {
  const known = indexes.get(cues);
  if (known?.language === language) return known.index;
  const index = buildCueSearchIndex(cues, language);
  indexes.set(cues, { language, index });
  return index;
}

const lineIdsByPayload = new WeakMap<object, ReadonlySet<string>>();

/** The lines that stand for a sound or music. */
export function accessibilityCaptionLineIds(payload: Pick<ProjectionPayload, "lines">): ReadonlySet<string> {
  // Relies on a payload's lines not changing once they were read, as the set is never calculated
  // again for the same object.
  const known = lineIdsByPayload.get(payload);
  if (known) return known;
  const lineIds = new Set(payload.lines.filter(isAccessibilityCaptionLine).map(({ id }) => id));
  lineIdsByPayload.set(payload, lineIds);
  return lineIds;
}
