import { useEffectEvent, useLayoutEffect, useRef, useState } from "react";
import type { DodazezevSnapshot } from "../../../../common/contract/controller-snapshot";
import type { CueSearchResult } from "../../../../common/contract/cue-search";
import { comparableCueNumber } from "../../../../common/cue-number";
import { Runs } from "../../../../common/runs";
import { presentCueSearchFailure } from "../../../../common/texts/action-failures";
import { dodazezevCopy } from "../../../../common/texts/dodazezev-copy";
import type { NativeOperatorHostOptions } from "../native-operator-options";

type CueJumpOptions = Pick<NativeOperatorHostOptions, "bridge" | "runOutputAction" | "selectSequence">;

export type CueJump = {
  readonly error: string | null;
  /** Search results to choose from, if no cue matches exactly. */
  readonly results: readonly CueSearchResult[];
  /** Text of the last jump that took a retry or a choice of result. A new object each time, so that effects run. */
  readonly jumped: { readonly text: string } | null;
  /** Resolves to true if the console has moved to the cue. */
  readonly searchAndJump: (text: string) => Promise<boolean>;
  readonly retry: () => Promise<void>;
  readonly choose: (cue: CueSearchResult) => Promise<void>;
  readonly dismiss: () => void;
};

/** Jumps to a cue by its number, its position in the show or its text. */
export function useCueJump(
  { bridge, runOutputAction, selectSequence }: CueJumpOptions,
  snapshot: DodazezevSnapshot,
  isQlabArmed: boolean,
): CueJump {
  const [error, setError] = useState<string | null>(null);
  const [results, setResults] = useState<readonly CueSearchResult[]>([]);
  const [jumped, setJumped] = useState<CueJump["jumped"]>(null);
  const lastText = useRef("");
  const [searches] = useState(() => new Runs());
  const context = showContext(snapshot);

  const dismiss = () => {
    setError(null);
    setResults([]);
  };
  const reset = useEffectEvent(() => {
    searches.end();
    dismiss();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs when the show changes, goes live or ends
  useLayoutEffect(() => reset(), [context]);

  const moveTo = async (sequence: number, isLive: boolean) => {
    if (isLive) return runOutputAction(() => bridge.applyOperatorAction({ type: "jump", sequence }), "jump");
    selectSequence(sequence);
    return true;
  };

  const searchAndJump = async (text: string) => {
    if (isQlabArmed) return false;
    const isCurrent = searches.begin();
    lastText.current = text;
    dismiss();
    const copy = dodazezevCopy(snapshot.locale);
    const response = await bridge.searchCues(text).catch(() => null);
    if (!isCurrent()) return false;
    if (!response?.ok) {
      setError(presentCueSearchFailure(response, copy, "search"));
      return false;
    }
    const target = namedCue(text, response.results, snapshot.package?.cueCount ?? 0);
    if (target === null) {
      setResults(response.results);
      if (response.results.length === 0) setError(copy.noCueMatch);
      return false;
    }

    // The show may have changed during the search, and the jump must not reach another one.
    const fresh = await bridge.getSnapshot().catch(() => null);
    if (!fresh || !isCurrent() || showContext(fresh) !== context) return false;
    return moveTo(target, fresh.phase === "live");
  };

  return {
    error,
    results,
    searchAndJump,
    jumped,
    retry: async () => {
      if (await searchAndJump(lastText.current)) setJumped({ text: lastText.current });
    },
    choose: async ({ sequence }) => {
      if (!(await moveTo(sequence, snapshot.phase === "live"))) return;
      setResults([]);
      setJumped({ text: lastText.current });
    },
    dismiss,
  };
}

/**
 * An exact cue number wins over the position: "12" is the cue numbered 12, wherever it is in the show. If several cues
 * have this number in different digits, the one that is written as typed wins.
 */
export function namedCue(text: string, found: readonly CueSearchResult[], cueCount: number): number | null {
  const named = comparableCueNumber(text);
  const numbered = found.filter(
    ({ cueNumber }) => cueNumber !== null && comparableCueNumber(cueNumber) === named,
  );
  const exact = numbered.find(({ cueNumber }) => cueNumber === text.trim()) ?? numbered[0];
  if (exact) return exact.sequence;
  const position = /^\d+$/.test(named) ? Number(named) : 0;
  return position >= 1 && position <= cueCount ? position - 1 : null;
}

function showContext({ package: activePackage, phase }: DodazezevSnapshot): string {
  return `${activePackage?.packageId ?? ""}:${activePackage?.revisionId ?? ""}:${phase}`;
}
