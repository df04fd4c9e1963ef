import {
  type CueSearchRequest,
  type CueSearchResponse,
  CueSearchResponseSchema,
} from "../../../common/contract/cue-search";
import { errorKind } from "../../../common/error-kind";
import type { VerifiedShowPackage } from "../../packages/verification/verified-show-package";
import { resolveLocalProjectionProfiles } from "../../projection/local-profiles";
import { accessibilityCaptionLineIds, prepareCueIndex, searchPreparedCues } from "./cue-search";

/** Enough for the windows to draw a show that was just opened. */
const DRAWING_MS = 1000;

type SearchableShow = Pick<VerifiedShowPackage, "cues" | "profiles" | "payload">;

/**
 * Answers a search, or reads a page of the timeline. Works for a locked show, because its cues can be read before Go
 * Live.
 */
export function answerCueSearchRequest(
  show: SearchableShow | null,
  request: CueSearchRequest,
): CueSearchResponse {
  if (show === null) return CUE_SEARCH_REFUSALS.noShow;
  try {
    const results = searchPreparedCues({
      ...request,
      cues: show.cues.cues,
      language: searchLanguage(show),
      accessibilityLineIds: accessibilityCaptionLineIds(show.payload),
    });
    return CueSearchResponseSchema.parse({ ok: true, results });
  } catch (error) {
    console.warn(`[dodazezev-show] cue-search-failed error=${errorKind(error)}`);
    return refusal("internal_error", "DODAZEZEV_CUE_LOOKUP_SEARCH_FAILED");
  }
}

export const CUE_SEARCH_REFUSALS = {
  sender: refusal("invalid_request", "DODAZEZEV_CUE_LOOKUP_SENDER_REJECTED"),
  record: refusal("invalid_request", "DODAZEZEV_CUE_LOOKUP_INVALID_REQUEST"),
  noShow: refusal("not_ready", "DODAZEZEV_CUE_LOOKUP_NO_ACTIVE_PACKAGE"),
} as const;

/**
 * Builds the search index in advance. Call this when a show has been opened. Waits until the windows have drawn it. A
 * search before that builds the index itself.
 */
export function prepareCueSearch(show: SearchableShow): void {
  const language = searchLanguage(show);
  setTimeout(() => void prepareCueIndex(show.cues.cues, language), DRAWING_MS).unref();
}

function searchLanguage({ profiles }: SearchableShow): string {
  const [output] = resolveLocalProjectionProfiles(profiles).outputs;
  if (output === undefined) throw new Error("The show has no output.");
  return output.language;
}

function refusal(
  code: Extract<CueSearchResponse, { readonly ok: false }>["code"],
  diagnosticCode: string,
): CueSearchResponse {
  return { ok: false, code, diagnosticCode };
}
