/*
 * Renders a button or a success message for subtitle updates, and the dialog in which the operator
 * confirms, follows or retries one. The review remembers which update was shown and whether it was
 * confirmed. From that and the update's state, `presentSubtitleUpdate` derives the message and the
 * main button, and `NoticeDialog` shows them in a native dialog. Applying takes two steps:
 * reviewing records an id, and only that id is passed to `update.apply`, provided it is still
 * pending.
 */
import { type KeyboardEvent, type ReactNode, useEffect, useId, useRef } from "react";
import { useDozCopy } from "../copy/copy-provider";
import { SHORTCUT_PASS } from "../pointer-focus";
import { presentSubtitleUpdate, type SubtitleUpdate } from "./subtitle-update";
import { useSubtitleReview } from "./use-subtitle-review";

type SubtitleUpdateNoticeProps = {
  readonly update: SubtitleUpdate;
  /** Whether the console is the selected surface. */
  readonly surfaceActive: boolean;
};

/** Announces subtitle corrections, and lets the operator apply them at a suitable moment. */
export function SubtitleUpdateNotice({ update, surfaceActive }: SubtitleUpdateNoticeProps) {
  const copy = useDozCopy().projectionV1.subtitleUpdates;
  const review = useSubtitleReview(update);
  const { enabled, pending, applying, canApply, waitingReason, failureHint } = update;
  // An update in progress stays visible even if the show can't receive corrections at the moment.
  // The hooks have to run before this return: React needs the same ones on every render, and the
  // review keeps its state while nothing is drawn.
  if (!enabled && !applying) return null;

  const view = presentSubtitleUpdate(update, review);
  const apply = () => {
    // The pending update may have been replaced while the dialog was open. If "first" was reviewed
    // and "second" is pending now, nothing is applied.
    if (review.reviewId === null || pending?.id !== review.reviewId || !canApply) return;
    // Also forgets the failure reported last, so that another failure of the same update opens the
    // dialog again.
    review.submit();
    update.apply(review.reviewId);
  };
  // The keys are the values of `view.action`, which also selects the button's text from `copy`.
  const actions = {
    review: review.review,
    apply,
    // A retained update is applied again under the same id. After a failed check there is only a
    // new check to make.
    retry: () => (view.message === "retained" ? apply() : update.check()),
  };
  return (
    <section className="lnq-operator-subtitles" aria-label={copy.regionLabel}>
      {pending || applying ? (
        <button
          type="button"
          className="lnq-operator-button lnq-operator-subtitles__badge"
          aria-haspopup="dialog"
          onClick={review.review}
        >
          {applying ? copy.updating : copy.title}
        </button>
      ) : (
        review.showSuccess && <p role="status">{copy.applied}</p>
      )}
      <NoticeDialog
        title={copy.title}
        closeLabel={copy.closeLabel}
        // An open dialog would lock the other surfaces while being invisible.
        isOpen={review.isOpen && surfaceActive}
        isLocked={review.isLocked}
        // The keys belong to the show, unless the operator has opened the dialog to decide about an update.
        isModal={!applying && !review.submitted && !view.isError}
        onClose={review.close}
      >
        {applying ? (
          <UpdateProgress update={update} />
        ) : (
          <>
            <p role={view.isError ? "alert" : undefined}>{copy[view.message]}</p>
            {view.isError && failureHint && <p role="status">{failureHint}</p>}
            {!canApply && waitingReason && <p role="status">{waitingReason}</p>}
            <div className="lnq-operator-subtitles__buttons">
              <button type="button" className="lnq-operator-button" onClick={review.close}>
                {copy[view.dismiss]}
              </button>
              {view.action && (
                <button
                  type="button"
                  className="lnq-operator-button lnq-operator-button--primary"
                  disabled={view.isActionDisabled}
                  onClick={actions[view.action]}
                >
                  {copy[view.action]}
                </button>
              )}
            </div>
          </>
        )}
      </NoticeDialog>
    </section>
  );
}

function UpdateProgress({
  update: { error, progress, controlsPaused },
}: {
  readonly update: SubtitleUpdate;
}) {
  const copy = useDozCopy().projectionV1.subtitleUpdates;
  // Used only while the controls are paused and there is no error. With an error, the texts are
  // `waiting` and `retrying`. Without a pause, it is `updating`, whatever the progress or error.
  const paused = progress === "recovering" ? copy.recovering : copy.updating;
  return (
    <div aria-live="polite">
      <p className="lnq-operator-subtitles__progress">
        <span className="lnq-operator-live-toggle__spinner" aria-hidden="true" />
        {controlsPaused ? (error === null ? paused : copy.waiting) : copy.updating}
      </p>
      {controlsPaused && <p>{error === null ? copy.paused : copy.retrying}</p>}
    </div>
  );
}

type NoticeDialogProps = {
  readonly title: string;
  readonly closeLabel: string;
  readonly isOpen: boolean;
  /** Whether the dialog can't be closed. */
  readonly isLocked: boolean;
  /** If false, the console's buttons and shortcuts stay usable. */
  readonly isModal: boolean;
  /**
   * May be called while the dialog is locked, since Escape isn't filtered here. The owner has to
   * ignore it then.
   */
  readonly onClose: () => void;
  readonly children: ReactNode;
};

function NoticeDialog({
  title,
  closeLabel,
  isOpen,
  isLocked,
  isModal,
  onClose,
  children,
}: NoticeDialogProps) {
  const dialog = useRef<HTMLDialogElement>(null);
  const titleId = useId();
  useEffect(() => {
    const element = dialog.current;
    // An open dialog can't switch between modal and non-modal, and `showModal` throws if it is
    // already open without being modal. Closing first covers each change of the two flags, and
    // does nothing if the dialog is closed.
    element?.close();
    if (isOpen && isModal) element?.showModal();
    else if (isOpen) {
      // Read after `close`, which may return the focus to where it was before the dialog opened,
      // and before `show`, which may move it into the dialog.
      const focused = document.activeElement;
      element?.show();
      element?.focus();
      // The operator may be typing a line number.
      if (focused instanceof HTMLInputElement) focused.focus();
    }
  }, [isOpen, isModal]);

  const onKeyDown = (event: KeyboardEvent) => {
    // Keys pressed in a modal dialog mustn't reach the shortcuts further out. In a non-modal one
    // they all pass, including Escape.
    if (isModal) event.stopPropagation();
    if (event.key !== "Escape") return;
    // Keeps the browser from closing the dialog by itself, as `isOpen` decides that.
    event.preventDefault();
    onClose();
  };
  return (
    <dialog
      ref={dialog}
      // Orca doesn't announce other dialogs that open over an application, such as the live console.
      role="alertdialog"
      className="lnq-operator-subtitles__dialog"
      aria-labelledby={titleId}
      tabIndex={-1}
      {...(!isModal && SHORTCUT_PASS)}
      onKeyDown={onKeyDown}
      // Handles Escape if nothing in the dialog has the focus. The browser only lets us prevent the first one.
      onCancel={(event) => {
        // If the browser closed the dialog, `isOpen` would remain true, and the effect wouldn't
        // run when the operator opens it the next time.
        event.preventDefault();
        onClose();
      }}
    >
      <div className="lnq-operator-shortcuts__head">
        <h2 id={titleId}>{title}</h2>
        {!isLocked && (
          <button
            type="button"
            className="lnq-operator-shortcuts__close"
            aria-label={closeLabel}
            onClick={onClose}
          >
            ×
          </button>
        )}
      </div>
      {isOpen && children}
    </dialog>
  );
}
