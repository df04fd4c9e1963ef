import { useEffect, useRef, useState } from "react";
import type { SubtitleReview, SubtitleUpdate } from "./subtitle-update";

const SUCCESS_MS = 3000;

/** State of the update dialog. It opens automatically, once, if an update has failed. */
export function useSubtitleReview({
  pending,
  applying,
  controlsPaused,
  outcome,
  checkError,
}: SubtitleUpdate) {
  const [isOpen, setIsOpen] = useState(false);
  const [view, setView] = useState<SubtitleReview>({ reviewId: null, submitted: false });
  const [successes, setSuccesses] = useState(0);
  const [showSuccess, setShowSuccess] = useState(false);

  const retainedId = outcome?.status === "retained" ? outcome.pendingId : null;
  const reportedId = useRef<string | null>(null);
  useEffect(() => {
    // The outcome disappears and returns with the connection to the phones, so report each failure only once.
    if (retainedId === null || retainedId === reportedId.current) return;
    reportedId.current = retainedId;
    setView({ reviewId: retainedId, submitted: true });
    setIsOpen(true);
  }, [retainedId]);

  const wasApplying = useRef(applying);
  useEffect(() => {
    const hasEnded = wasApplying.current && !applying;
    wasApplying.current = applying;
    // Ignore the outcome of an earlier update.
    if (!hasEnded || outcome?.status !== "applied" || checkError !== null) return;
    setIsOpen(false);
    setView(({ reviewId }) => ({ reviewId, submitted: false }));
    setSuccesses((count) => count + 1);
  }, [applying, outcome, checkError]);

  useEffect(() => {
    if (successes === 0) return;
    setShowSuccess(true);
    const timer = setTimeout(() => setShowSuccess(false), SUCCESS_MS);
    return () => clearTimeout(timer);
  }, [successes]);

  // While the controls are paused, the dialog shows the reason and can't be closed.
  const isLocked = applying && controlsPaused;
  return {
    ...view,
    isOpen: isOpen || isLocked,
    isLocked,
    showSuccess,
    review: () => {
      setView({ reviewId: pending?.id ?? null, submitted: false });
      setIsOpen(true);
    },
    close: () => {
      if (!isLocked) setIsOpen(false);
    },
    submit: () => {
      reportedId.current = null;
      setView(({ reviewId }) => ({ reviewId, submitted: true }));
    },
  };
}
