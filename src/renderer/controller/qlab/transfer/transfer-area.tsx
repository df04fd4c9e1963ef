import { textsFor } from "@lanternquill/texts/texts";
import { qlabPageCopy } from "../../../../common/texts/qlab-page-copy";
import type { QlabView } from "../page-view";
import type { QlabPage } from "../qlab-page";
import { presentTransfer } from "./transfer-progress";

type TransferAreaProps = { readonly page: QlabPage; readonly view: QlabView };

/** Shows the progress of the work in QLab, and its result at the end. */
export function TransferArea({ page, view }: TransferAreaProps) {
  const { locale, message, cancelling } = view;
  const progress = presentTransfer(view);
  if (!progress && !message) return null;
  return (
    <div className="qlab-transfer">
      <div className="qlab-row">
        <p id="qlab-message" role="status">
          {progress ? <strong>{progress.label}</strong> : message}
          {progress && progress.total > 0 && (
            <bdi dir="ltr">
              {" "}
              {progress.completed} / {progress.total}
            </bdi>
          )}
        </p>
        {progress && (
          <button
            type="button"
            id="qlab-cancel"
            className="button qlab-row__end"
            disabled={cancelling}
            onClick={() => page.cancel()}
          >
            {textsFor(locale).common.cancel}
          </button>
        )}
      </div>
      {progress && (
        <>
          <progress
            max={progress.total || 1}
            value={progress.isMeasured ? progress.completed : undefined}
            aria-label={progress.label}
          />
          <p className="muted">{qlabPageCopy(locale).transferHint}</p>
        </>
      )}
    </div>
  );
}
