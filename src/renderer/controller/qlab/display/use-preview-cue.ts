/*
 * Keeps a cursor into the filtered list of captions and reads the cue at that position once per
 * language, all with the same offset. An effect does the reading, and it runs again when the show,
 * the filter, the languages, the cursor or the reading counter change. The search for the longest
 * caption doesn't store a cue of its own: it moves the cursor and lets the effect read it. Both
 * work asynchronously and check that they are still wanted before they touch the state.
 */
import { useEffect, useState } from "react";
import type { QlabBridge } from "../../../../common/contract/controller-bridge";
import type { QlabLibraryRow } from "../../../../common/qlab/window-contract";
import { Runs } from "../../../../common/runs";
import { libraryFilter, ROWS_PER_PAGE } from "../library/load-library-page";
import type { QlabView } from "../page-view";

type PreviewCue = {
  /** The cue in each language that has it. */
  readonly rows: ReadonlyMap<string, QlabLibraryRow>;
  /**
   * Taken from the first language's answer, and 0 if there are no languages. It survives a failed
   * reading, while the rows are cleared.
   */
  readonly count: number;
  readonly status: "pending" | "shown" | "failed";
};

/** Steps through the captions of the list, and reads the current one in every language. */
export function usePreviewCue(
  qlab: Pick<QlabBridge, "queryLibrary">,
  view: QlabView,
  languages: readonly string[],
) {
  // The view decides the position only on the first render. Selecting other captions later doesn't
  // move the cursor.
  const [cursor, setCursor] = useState(() => firstPosition(view));
  const [cue, setCue] = useState<PreviewCue>({ rows: new Map(), count: 0, status: "pending" });
  /** Incremented to read the same cue again. */
  const [reading, setReading] = useState(0);
  const [searches] = useState(() => new Runs());
  const { query, choices, show } = view;
  const { packageId, revisionId } = show ?? {};
  const { stageMode } = choices;

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new revision and a new reading ask the same again
  useEffect(() => {
    // The effect compares `languages` by identity, so the caller has to pass the same array
    // between renders. An array created during each render would start a new reading after every
    // state change, without end.
    let isWanted = true;
    const read = async () => {
      if (!packageId) throw new Error("No show is open.");
      const filter = { packageId, query, stageDirectionMode: stageMode, offset: cursor, limit: 1 };
      const pages = await Promise.all(
        languages.map((language) => qlab.queryLibrary({ ...filter, language })),
      );
      // The answers are in the order of `languages`, so the index connects the two. One missing
      // page fails the whole reading, but a page without rows only leaves its language out of the
      // map.
      const rows = new Map<string, QlabLibraryRow>();
      for (const [index, language] of languages.entries()) {
        const page = pages[index];
        if (!page) throw new Error("Another show is open.");
        if (page.rows[0]) rows.set(language, page.rows[0]);
      }
      return { rows, count: pages[0]?.filtered ?? 0, status: "shown" } as const;
    };
    // Keeps the previous rows, so the last cue can stay visible while the next one is read.
    setCue((before) => ({ ...before, status: "pending" }));
    read().then(
      (next) => isWanted && setCue(next),
      () => isWanted && setCue((before) => ({ ...before, rows: new Map(), status: "failed" })),
    );
    return () => {
      isWanted = false;
      searches.end();
    };
  }, [qlab, languages, packageId, revisionId, query, stageMode, cursor, reading]);

  return {
    ...cue,
    cursor,
    step: (by: 1 | -1) => setCursor(cursor + by),
    readAgain: () => setReading(reading + 1),
    /** Goes to the longest caption in this language. Resolves to false if there is none. */
    showLongest: async (language: string): Promise<boolean> => {
      const filter = libraryFilter({ ...view, language });
      const isCurrent = searches.begin();
      setCue({ ...cue, status: "pending" });
      try {
        const longest = filter && (await findLongest(qlab, filter, isCurrent));
        // An abandoned search also resolves to false, and leaves the status to whatever replaced
        // it.
        if (!isCurrent()) return false;
        if (longest) {
          setCursor(longest.position);
          // The cursor may already be at the longest caption. Without a new reading the effect
          // wouldn't run then, and the status would stay pending.
          setReading(reading + 1);
        } else {
          setCue({ ...cue, status: "shown" });
        }
        return longest !== null;
      } catch {
        if (isCurrent()) setCue({ ...cue, status: "failed" });
        return false;
      }
    },
  };
}

/** Starts with a selected caption, if there is one. */
function firstPosition({ page, selection }: QlabView): number {
  const rows = page?.rows ?? [];
  return (rows.find(({ key }) => selection.has(key)) ?? rows[0])?.position ?? 0;
}

async function findLongest(
  qlab: Pick<QlabBridge, "queryLibrary">,
  filter: NonNullable<ReturnType<typeof libraryFilter>>,
  isCurrent: () => boolean,
): Promise<QlabLibraryRow | null> {
  let longest: { readonly row: QlabLibraryRow; readonly length: number } | null = null;
  // The count of 1 only lets the first request through, and the answer replaces it. With 250
  // matches and pages of 100 rows, the offsets are 0, 100 and 200, and the loop ends at 250.
  for (let offset = 0, count = 1; offset < count; ) {
    const page = await qlab.queryLibrary({ ...filter, offset, limit: ROWS_PER_PAGE });
    if (!isCurrent()) return null;
    if (!page) throw new Error("Another show is open.");
    for (const row of page.rows) {
      const length = visualLength(row.text);
      // The strict comparison keeps the first of several captions with the same length.
      if (row.exportable && (longest === null || length > longest.length)) longest = { row, length };
    }
    // An empty page wouldn't advance the offset, so the loop would ask for it forever.
    if (page.rows.length === 0) break;
    offset += page.rows.length;
    count = page.filtered;
  }
  return longest?.row ?? null;
}

/** Counts Chinese and Japanese characters twice, because they are as wide as two letters. */
function visualLength(text: string): number {
  // Spreading splits the text by code points, so a character outside the basic plane counts once
  // and not as two halves. "日本a" gives 2 + 2 + 1 = 5.
  return [...text].reduce((length, sign) => length + ((sign.codePointAt(0) ?? 0) > 127 ? 2 : 1), 0);
}
