import { setImmediate } from "node:timers/promises";
import type { ProjectionPayload } from "@lanternquill/projection-core/captions/payload";
import {
  formatAccessibilityCaption,
  isAccessibilityCaptionLine,
} from "@lanternquill/projection-core/captions/stage-direction";
import type { ShowPackageCueV1 } from "@lanternquill/projection-core/show-package/documents";
import type { CueSearchResult, CueSearchWindow } from "../../../common/contract/cue-search";
import { shortLanguageTag } from "../../../common/contract/field-rules";
import { buildCueSearchIndex, type CueSearchIndex, cuesContaining, findCueIndexes } from "./cue-search-index";
import { boundedSnippet, displayLanguage, displayText, normalizeSearchValue } from "./cue-search-text";

export const CUE_SEARCH_RESULT_LIMIT = 50;
/** Default and maximum number of cues in a page of the timeline. */
export const CUE_TIMELINE_RESULT_LIMIT = 1000;

export type CueSearch = {
  /** Search data is cached by this list, so it must be replaced instead of changed. */
  readonly cues: readonly ShowPackageCueV1[];
  readonly language: string;
  readonly query: string;
  readonly window?: CueSearchWindow | undefined;
  readonly accessibilityLineIds?: ReadonlySet<string> | undefined;
};

/** Searches the cues. If the query is blank, reads a page of them in show order. */
export function searchPreparedCues({
  cues,
  language,
  query,
  window,
  accessibilityLineIds,
}: CueSearch): CueSearchResult[] {
  const toRow = (cue: ShowPackageCueV1) =>
    presentCue(cue, language, accessibilityLineIds?.has(cue.lineId) ?? false);

  const sought = normalizeSearchValue(query);
  if (sought === "") {
    const offset = window?.offset ?? 0;
    const limit = Math.min(window?.limit ?? CUE_TIMELINE_RESULT_LIMIT, CUE_TIMELINE_RESULT_LIMIT);
    return cues.slice(offset, offset + limit).map(toRow);
  }
  const found = findCueIndexes(indexOf(cues, language), sought, CUE_SEARCH_RESULT_LIMIT);
  return found.flatMap((index) => cues[index] ?? []).map(toRow);
}

/** Cues that contain the query in any language, in show order. */
export function findCuesInAnyLanguage(
  cues: readonly ShowPackageCueV1[],
  query: string,
): readonly ShowPackageCueV1[] {
  const sought = normalizeSearchValue(query);
  if (sought === "") return cues;
  // Each search index contains all languages, so an existing one can be used.
  const index = indexOf(cues, works.get(cues)?.language ?? "");
  return Array.from(cuesContaining(index, sought)).flatMap((cue) => cues[cue] ?? []);
}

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
    language: shortLanguageTag(displayLanguage(cue, language)),
    isStageDirection: cue.kind === "stage_direction",
    isAccessibilityCaption,
  };
}

type IndexWork = {
  readonly language: string;
  readonly steps: ReturnType<typeof buildCueSearchIndex>;
  index: CueSearchIndex | null;
};

const works = new WeakMap<readonly ShowPackageCueV1[], IndexWork>();

/** Longest time for which the preparation may block the program. */
const SLICE_MS = 3;

/** Prepares the first search of a show, in small steps between other work. */
export async function prepareCueIndex(cues: readonly ShowPackageCueV1[], language: string): Promise<void> {
  const work = workOn(cues, language);
  while (!work.index) {
    await setImmediate();
    const sliceEnd = performance.now() + SLICE_MS;
    while (!work.index && performance.now() < sliceEnd) advance(work);
  }
}

/** Completes the preparation at once if a search comes first. */
function indexOf(cues: readonly ShowPackageCueV1[], language: string): CueSearchIndex {
  const work = workOn(cues, language);
  while (!work.index) advance(work);
  return work.index;
}

function advance(work: IndexWork): void {
  const step = work.steps.next();
  if (step.done) work.index = step.value;
}

function workOn(cues: readonly ShowPackageCueV1[], language: string): IndexWork {
  const known = works.get(cues);
  if (known?.language === language) return known;
  const work: IndexWork = { language, steps: buildCueSearchIndex(cues, language), index: null };
  works.set(cues, work);
  return work;
}

const lineIdsByPayload = new WeakMap<object, ReadonlySet<string>>();

/** Ids of the lines that describe a sound or music. */
export function accessibilityCaptionLineIds(payload: Pick<ProjectionPayload, "lines">): ReadonlySet<string> {
  const known = lineIdsByPayload.get(payload);
  if (known) return known;
  const lineIds = new Set(payload.lines.filter(isAccessibilityCaptionLine).map(({ id }) => id));
  lineIdsByPayload.set(payload, lineIds);
  return lineIds;
}
