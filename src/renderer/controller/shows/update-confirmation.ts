import { dodazezevCopy } from "../../../common/texts/dodazezev-copy";
import { byId, setText } from "../page-elements";

/** Asks before a newer revision takes the place of the one that is ready. */
export function createUpdateConfirmation(onConfirm: (jobId: string) => void) {
  const dialog = byId("cloud-update-confirmation") as HTMLDialogElement;
  let pendingJobId: string | null = null;
  const answer = (isConfirmed: boolean) => {
    const jobId = pendingJobId;
    pendingJobId = null;
    dialog.close();
    if (isConfirmed && jobId !== null) onConfirm(jobId);
  };
  byId("cancel-cloud-update").addEventListener("click", () => answer(false));
  byId("confirm-cloud-update").addEventListener("click", () => answer(true));
  return {
    ask: (jobId: string) => {
      pendingJobId = jobId;
      dialog.showModal();
    },
    render: (locale: string) => {
      const copy = dodazezevCopy(locale);
      setText("cloud-update-title", copy.updateDialogTitle);
      setText("cloud-update-body", copy.updateDialogBody);
      setText("cancel-cloud-update", copy.cancelUpdate);
      setText("confirm-cloud-update", copy.confirmUpdate);
    },
  };
}
