import { textsFor } from "@lanternquill/texts/texts";
import { formatQlabCopy, qlabPageCopy } from "../../../../common/texts/qlab-page-copy";
import { ModalDialog } from "../modal-dialog";

type QlabOverwriteDialogProps = {
  readonly locale: string;
  readonly show: string;
  readonly workspace: string;
  readonly onCancel: () => void;
  readonly onConfirm: () => void;
};

/** Asks for confirmation before settings that were made in QLab are overwritten. */
export function QlabOverwriteDialog({
  locale,
  show,
  workspace,
  onCancel,
  onConfirm,
}: QlabOverwriteDialogProps) {
  const { forceApply, forceWarning } = qlabPageCopy(locale);
  return (
    <ModalDialog title={forceApply} onCancel={onCancel}>
      <p>{formatQlabCopy(forceWarning, { show, workspace })}</p>
      <div className="dialog-buttons">
        {/* "Cancel" comes first, because the first button of a dialog gets the focus. */}
        <button type="button" className="button" onClick={onCancel}>
          {textsFor(locale).common.cancel}
        </button>
        <button type="button" className="button button--danger" onClick={onConfirm}>
          {forceApply}
        </button>
      </div>
    </ModalDialog>
  );
}
