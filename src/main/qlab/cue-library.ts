/*
 * Turns the cues of the open show into pages of rows and into selections for QLab. Both ways first
 * pass the same search and stage direction filter, so a row's position in a page can serve as an
 * end of a range. Both also use the same test for whether a cue can be sent. Nothing is stored
 * between calls, and the caller passes the library each time.
 */
import { formatAccessibilityCaption } from "@lanternquill/projection-core/captions/stage-direction";
import type { ShowPackageCueV1 } from "@lanternquill/projection-core/show-package/documents";
import { QLAB_SELECTION_LIMIT } from "../../common/qlab/authoring-records";
import type {
  QlabLibraryPage,
  QlabLibraryQuery,
  QlabLibraryRange,
  QlabLibraryRow,
  QlabLibrarySelection,
} from "../../common/qlab/window-contract";
import { findCuesInAnyLanguage } from "../show/cue-search/cue-search";

/** The data of the open show that the QLab page lists. */
export interface QlabCueLibrary {
  readonly packageId: string;
  readonly sourceRevisionId: string;
  readonly cues: readonly ShowPackageCueV1[];
  readonly accessibilityLineIds: ReadonlySet<string>;
}

type Filter = Pick<QlabLibraryQuery, "query" | "stageDirectionMode">;

/**
 * Counts UTF-16 units and includes the ellipsis of a cut text.
 */
const TEXT_LIMIT = 1000;

/** Returns null when another show has been opened meanwhile. */
export function queryQlabCueLibrary(
  library: QlabCueLibrary,
  query: QlabLibraryQuery,
): QlabLibraryPage | null {
  const { packageId, sourceRevisionId, cues } = library;
  if (query.packageId !== packageId) return null;
  const { offset, limit, language } = query;
  const rows: QlabLibraryRow[] = [];
  // Doubles as the position of the current cue, because it is raised only after the row has been
  // made.
  let filtered = 0;
  let exportable = 0;
  // The loop runs on after the page is full, since `filtered` and `exportable` count all matches.
  for (const cue of matchingQlabCues(library, query)) {
    const reason = exportRefusal(cue, language);
    // Only format the visible rows, because a show may have 100,000 cues.
    if (filtered >= offset && rows.length < limit) {
      rows.push(presentRow(library, cue, { language, position: filtered, reason }));
    }
    filtered += 1;
    if (reason === null) exportable += 1;
  }
  return { packageId, sourceRevisionId, total: cues.length, filtered, exportable, offset, rows };
}

/** Selects the cues between two rows of the list that can be sent to QLab. */
export function selectQlabCueLibraryRange(
  library: QlabCueLibrary,
  range: QlabLibraryRange,
): QlabLibrarySelection | null {
  const { packageId } = library;
  if (range.packageId !== packageId) return null;
  // The ends may come in either order, and the later one is included. From 3 to 0 becomes
  // `slice(0, 4)`. The limit applies after the refused cues are gone, so a longer range can still
  // fit.
  const keys = matchingQlabCues(library, range)
    .slice(Math.min(range.from, range.to), Math.max(range.from, range.to) + 1)
    .filter((cue) => exportRefusal(cue, range.language) === null)
    .map(stableCueKey);
  if (keys.length > QLAB_SELECTION_LIMIT) return { packageId, keys: [], code: "selection_too_large" };
  return { packageId, keys, code: "ok" };
}

function matchingQlabCues(
  { cues }: QlabCueLibrary,
  { query, stageDirectionMode }: Filter,
): readonly ShowPackageCueV1[] {
  // The search covers all languages, so a cue can match although its text in the chosen language
  // is missing.
  const found = findCuesInAnyLanguage(cues, query);
  return stageDirectionMode === "skip" ? found.filter(({ kind }) => kind !== "stage_direction") : found;
}

function exportRefusal(cue: ShowPackageCueV1, language: string): QlabLibraryRow["reason"] {
  // A missing translation and a blank one are told apart, because the page shows the reason.
  const text = ownText(cue, language);
  if (text === undefined) return "translation_missing";
  return text.trim() === "" ? "empty_text" : null;
}

function presentRow(
  { accessibilityLineIds }: QlabCueLibrary,
  cue: ShowPackageCueV1,
  { language, position, reason }: Pick<QlabLibraryRow, "position" | "reason"> & { readonly language: string },
): QlabLibraryRow {
  const isAccessibilityCaption = accessibilityLineIds.has(cue.lineId);
  // A missing translation is shown as an empty text, and `reason` explains it. Captions are
  // formatted before they are cut, so the added characters count towards the limit.
  const text = ownText(cue, language) ?? "";
  return {
    key: stableCueKey(cue),
    position,
    sequence: cue.sequence,
    cueNumber: cue.cueNumber,
    roleLabel: isAccessibilityCaption ? null : cue.roleLabel,
    kind: cue.kind,
    accessibilityCaption: isAccessibilityCaption,
    text: cutText(isAccessibilityCaption ? formatAccessibilityCaption(text) : text),
    exportable: reason === null,
    reason,
  };
}

/** The language comes from outside and may be the name of an inherited member, such as "constructor". */
function ownText({ texts }: ShowPackageCueV1, language: string): string | undefined {
  return Object.hasOwn(texts, language) ? texts[language] : undefined;
}

function stableCueKey({ lineId }: ShowPackageCueV1): string {
  return `line:${lineId}`;
}

function cutText(text: string): string {
  return text.length <= TEXT_LIMIT ? text : `${text.slice(0, TEXT_LIMIT - 1)}…`;
}
