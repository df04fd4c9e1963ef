/*
 * Shows its children in a native dialog that opens on mounting and closes on unmounting, so the
 * parent decides how long it stays.
 */
import { type ReactNode, useId, useLayoutEffect, useRef } from "react";

type ModalDialogProps = {
  readonly title: string;
  readonly className?: string;
  /** Called when the user presses Escape. */
  readonly onCancel: () => void;
  readonly children: ReactNode;
};

/** A modal dialog that is open while it is rendered. */
export function ModalDialog({ title, className, onCancel, children }: ModalDialogProps) {
  const titleId = useId();
  const dialog = useRef<HTMLDialogElement>(null);
  useLayoutEffect(() => {
    // The cleanup uses this constant because the ref may already be null by then.
    const { current } = dialog;
    current?.showModal();
    return () => current?.close();
  }, []);
  return (
    <dialog
      ref={dialog}
      className={className}
      aria-labelledby={titleId}
      onCancel={(event) => {
        // Stops the browser from closing the dialog itself while the parent still renders it.
        event.preventDefault();
        onCancel();
      }}
    >
      <h2 id={titleId}>{title}</h2>
      {children}
    </dialog>
  );
}
