/** Corrected subtitles that wait for the operator, and what has become of them. */
export interface SubtitleUpdate {
  /** This show can get corrections. */
  readonly enabled: boolean;
  readonly pending: { readonly id: string } | null;
  /** The controls are paused meanwhile. */
  readonly applying: boolean;
  readonly progress: "updating" | "recovering" | null;
  /** Why an update that is under way has to be tried again. */
  readonly error: string | null;
  /** It could not be asked what waits, or the last update did not begin. */
  readonly checkError: string | null;
  /** Of the last update that has ended. */
  readonly outcome:
    | { readonly status: "applied" }
    | { readonly status: "retained"; readonly pendingId: string }
    | null;
  readonly canApply: boolean;
  /** Why it can't be applied now. */
  readonly waitingReason: string;
  readonly apply: (id: string) => void;
  readonly check: () => void;
}

export interface SubtitleReview {
  /** The update that the operator is looking at. */
  readonly reviewId: string | null;
  /** The operator has said yes to it. */
  readonly submitted: boolean;
}

type MessageKey = "historyUnavailable" | "newer" | "retained" | "checkFailed" | "confirm" | "none";

interface SubtitleUpdateView {
  readonly message: MessageKey;
  readonly isError: boolean;
  readonly dismiss: "close" | "cancel";
  /** What can be done beside that. */
  readonly action: "review" | "retry" | "apply" | null;
  readonly isActionDisabled: boolean;
}

/** What the dialog says of an update that is not under way. */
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
