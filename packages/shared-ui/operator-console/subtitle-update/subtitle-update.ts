/** State of the subtitle corrections for a show. */
export interface SubtitleUpdate {
  /** Whether this show can receive corrections. */
  readonly enabled: boolean;
  readonly pending: { readonly id: string } | null;
  readonly applying: boolean;
  /** The cue controls can't be used at the moment. A live show never waits for an update. */
  readonly controlsPaused: boolean;
  readonly progress: "updating" | "recovering" | null;
  /** Why the update in progress has to be retried. */
  readonly error: string | null;
  /** Why checking for corrections or starting the last update failed. */
  readonly checkError: string | null;
  /** Result of the last completed update. */
  readonly outcome:
    | { readonly status: "applied" }
    | { readonly status: "retained"; readonly pendingId: string }
    | null;
  readonly canApply: boolean;
  /** Why the update can't be applied at the moment. */
  readonly waitingReason: string;
  /** What the operator can do about a failed update. Empty if that is unknown. */
  readonly failureHint: string;
  readonly apply: (id: string) => void;
  readonly check: () => void;
}

export interface SubtitleReview {
  /** Id of the update shown in the dialog. */
  readonly reviewId: string | null;
  /** Whether the operator has confirmed it. */
  readonly submitted: boolean;
}

type MessageKey = "historyUnavailable" | "newer" | "retained" | "checkFailed" | "confirm" | "none";

interface SubtitleUpdateView {
  readonly message: MessageKey;
  readonly isError: boolean;
  readonly dismiss: "close" | "cancel";
  /** The dialog's main button, besides closing it. */
  readonly action: "review" | "retry" | "apply" | null;
  readonly isActionDisabled: boolean;
}

/** Decides what the dialog shows while no update is in progress. */
export function presentSubtitleUpdate(
  update: SubtitleUpdate,
  { reviewId, submitted }: SubtitleReview,
): SubtitleUpdateView {
  const { pending, outcome, checkError, canApply } = update;
  const isHistoryMissing = update.error === "subtitle_history_unavailable";
  const isChanged = pending !== null && pending.id !== reviewId;
  const isRetained = submitted && outcome?.status === "retained" && outcome.pendingId === pending?.id;
  const isError = isHistoryMissing || isRetained || checkError !== null;

  const message = (): MessageKey => {
    if (isHistoryMissing) return "historyUnavailable";
    if (isChanged) return "newer";
    if (isError) return isRetained ? "retained" : "checkFailed";
    return pending ? "confirm" : "none";
  };
  const action = () => {
    if (isChanged) return "review";
    if (isError) return isHistoryMissing ? null : "retry";
    return pending && "apply";
  };
  return {
    message: message(),
    isError,
    dismiss: submitted || isError ? "close" : "cancel",
    action: action(),
    isActionDisabled: !canApply && !isChanged && (isRetained || !isError),
  };
}
