/*
 * Holds one question at a time. `ask` stores the job's id and opens the modal dialog, and its two
 * buttons close it again; on a confirmation the id goes to `onConfirm`. `render` only fills in
 * texts, so it can run whether the dialog is open or not.
 */
import { showLifecycleCopy } from "@lanternquill/shared-ui/operator-console/copy/show-lifecycle-copy";
import { byId, setText } from "../page/page-elements";
import type { ListMoment } from "./list-moment";

/** Asks for confirmation before a newer revision replaces the one that is ready. */
export function createUpdateConfirmation(onConfirm: (jobId: string) => void) {
  const dialog = byId("cloud-update-confirmation") as HTMLDialogElement;
  let pendingJobId: string | null = null;
  // Takes the id away before acting, so that a question is answered once at most: a second click
  // would find null and confirm nothing.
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
    render: ({ copy, snapshot, isOnView }: Pick<ListMoment, "copy" | "snapshot" | "isOnView">) => {
      const { pendingDownloadBlocked } = showLifecycleCopy(snapshot.locale);
      setText("cloud-update-title", copy.updateDialogTitle);
      setText("cloud-update-body", isOnView ? pendingDownloadBlocked : copy.updateDialogBody);
      setText("cancel-cloud-update", copy.cancelUpdate);
      setText("confirm-cloud-update", isOnView ? copy.downloadCloud : copy.confirmUpdate);
    },
  };
}
