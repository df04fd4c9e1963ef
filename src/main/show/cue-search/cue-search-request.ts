import {
  CueSearchRequestSchema,
  type CueSearchResponse,
  CueSearchResponseSchema,
} from "../../../common/contract/cue-search";
import type { VerifiedShowPackage } from "../../packages/verification/verified-show-package";
import { resolveLocalProjectionProfiles } from "../../projection/local-profiles";
import { accessibilityCaptionLineIds, prepareCueIndex, searchPreparedCues } from "./cue-search";

type SearchableShow = Pick<VerifiedShowPackage, "cues" | "profiles" | "payload">;

/** Answers a window's search or timeline read. The show may be locked: its cues can be read before Go Live. */
export function answerCueSearchRequest({
  isFromController,
  show,
  request,
}: {
  readonly isFromController: boolean;
  readonly show: SearchableShow | null;
  /** As the window sent it. */
  readonly request: unknown;
}): CueSearchResponse {
  if (!isFromController) return refusal("invalid_request", "SENDER_REJECTED");
  if (show === null) return refusal("not_ready", "NO_ACTIVE_PACKAGE");
  const parsed = CueSearchRequestSchema.safeParse(request);
  if (!parsed.success) return refusal("invalid_request", "INVALID_REQUEST");

  try {
    const results = searchPreparedCues({
      ...parsed.data,
      cues: show.cues.cues,
      language: searchLanguage(show),
      accessibilityLineIds: accessibilityCaptionLineIds(show.payload),
    });
    return CueSearchResponseSchema.parse({ ok: true, results });
  } catch {
    return refusal("internal_error", "SEARCH_FAILED");
  }
}

/** To be called once a show is open, so that its first search does not hold up the show. */
export function prepareCueSearch(show: SearchableShow): void {
  void prepareCueIndex(show.cues.cues, searchLanguage(show));
}

function searchLanguage({ profiles }: SearchableShow): string {
  const [output] = resolveLocalProjectionProfiles(profiles).outputs;
  if (output === undefined) throw new Error("The show has no output.");
  return output.language;
}

function refusal(
  code: Extract<CueSearchResponse, { readonly ok: false }>["code"],
  reason: string,
): CueSearchResponse {
  return { ok: false, code, diagnosticCode: `DODAZEZEV_CUE_LOOKUP_${reason}` };
}
