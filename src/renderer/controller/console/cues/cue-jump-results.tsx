import { useDismissal } from "@lanternquill/shared-ui/operator-console/use-dismissal";
import { useLayoutEffect, useRef } from "react";
import type { CueSearchResult } from "../../../../common/contract/cue-search";
import { dodazezevCopy } from "../../../../common/texts/dodazezev-copy";
import type { CueJump } from "./use-cue-jump";

type CueJumpResultsProps = { readonly jump: CueJump; readonly locale: string };

/** Search results, shown over the cues and above the jump box. */
export function CueJumpResults({ jump, locale }: CueJumpResultsProps) {
  const { error, results } = jump;
  const list = useRef<HTMLUListElement>(null);
  const jumpBox = useRef<Element | null>(null);
  useDismissal(error !== null || results.length > 0, jumpBox, jump.dismiss);

  // The list would still be scrolled to where the operator has left the last results.
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs when there are other results
  useLayoutEffect(() => {
    list.current?.scrollTo({ top: 0 });
  }, [results]);

  return (
    <ul
      id="cue-search-results"
      aria-live="polite"
      ref={(element) => {
        list.current = element;
        jumpBox.current = element?.parentElement ?? null;
      }}
    >
      {error !== null && (
        <li role="alert">
          <span>{error}</span>
          <button type="button" className="lnq-operator-button" onClick={() => void jump.retry()}>
            {dodazezevCopy(locale).tryAgain}
          </button>
        </li>
      )}
      {results.map((cue, index) => (
        // A screen reader announces only the first result, which is enough to know that there are some.
        <li key={cue.lineId} aria-live={index > 0 ? "off" : undefined}>
          <button type="button" lang={cue.language} dir="auto" onClick={() => void jump.choose(cue)}>
            {cueLabel(cue)}
          </button>
        </li>
      ))}
    </ul>
  );
}

function cueLabel({ cueNumber, sequence, roleLabel, text }: CueSearchResult): string {
  return [cueNumber ?? String(sequence + 1), roleLabel, text].filter(Boolean).join(" · ");
}
