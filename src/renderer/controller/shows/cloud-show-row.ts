/*
 * Builds the list rows for shows in the cloud account and for projects without a deployment. A
 * cloud show is first compared with its local copy, and the resulting `CloudShow` is handed to
 * small functions that each derive one part of the row: badges, buttons or menu. The download
 * button is built once and then placed as main button or beside the update badge, or left out when
 * a finished download waits to be opened.
 */
import { showLifecycleCopy } from "@lanternquill/shared-ui/operator-console/copy/show-lifecycle-copy";
import type { CachedPackageSummary } from "../../../common/contract/package-summary";
import { showPickerCopy } from "../../../common/texts/show-list-copy";
import { copyWarning, readyBadges } from "./cached-show-row";
import { cachedPackageReady } from "./cached-shows";
import { type CloudPackageRow, isSameRevision, type UndeployedProject } from "./cloud-shows";
import type { ListMoment } from "./list-moment";
import { copyEntries, describeShow, type ShowBadge, type ShowButton, type ShowRow } from "./show-row";

/** A show in the cloud compared with its copy on this computer. */
interface CloudShow {
  readonly item: CloudPackageRow;
  /**
   * May be an earlier revision of the show, or one that can't be opened. Null if the project has
   * no copy here.
   */
  readonly cached: CachedPackageSummary | null;
  /**
   * Says nothing about the revision: an outdated copy can be ready too.
   */
  readonly isCopyReady: boolean;
  /** The copy can be opened and is exactly what the cloud offers. */
  readonly activeRevision: boolean;
  /**
   * True for each copy that isn't both ready and current, so also for the current revision once it
   * can no longer be opened.
   */
  readonly updateAvailable: boolean;
  /** The package was downloaded while another show was in use, and waits to be opened. */
  readonly isPending: boolean;
  /**
   * Refers to this row's job, not to a download elsewhere in the list.
   */
  readonly isDownloading: boolean;
}

/** Row of a show in the cloud account, together with its copy on this computer. */
export function cloudShowRow(
  item: CloudPackageRow,
  cached: CachedPackageSummary | null,
  moment: ListMoment,
): ShowRow {
  const { copy, snapshot } = moment;
  const { pendingJobIds, contentUpdate, downloadingJobId, downloadedShare } = snapshot.cloudPackages;
  // During an intermission, a correction of the live show can be applied at once.
  const isCorrectionHere =
    contentUpdate?.jobId === item.jobId && contentUpdate.status === "ready" && !contentUpdate.canApply;
  const isCopyReady = cached !== null && cachedPackageReady(cached, snapshot);
  // The comparison runs only for a ready copy, which is never null.
  const activeRevision = isCopyReady && isSameRevision(cached, item);
  // Example: the ready copy has job A and the cloud offers job B of the same project. Then
  // `isCopyReady` and `updateAvailable` are true and `activeRevision` is false, so the main button
  // opens A and the download of B goes into `update`.
  const show: CloudShow = {
    item,
    cached,
    isCopyReady,
    activeRevision,
    updateAvailable: cached !== null && !activeRevision,
    isPending: pendingJobIds.includes(item.jobId) || isCorrectionHere,
    isDownloading: moment.isDownloading && downloadingJobId === item.jobId,
  };
  const fetching = fetchButton(show, moment);
  const earlier = earlierRevisionButton(show, moment);
  // The main button opens the show. If that is an earlier revision, the download of the newer one is beside its badge.
  const buttons = [earlier, show.isPending ? pendingButton(moment) : earlier ? null : fetching].filter(
    (button) => button !== null,
  );
  return {
    kind: "cloud",
    jobId: item.jobId,
    projectId: item.projectId,
    cached,
    title: item.projectName ?? copy.untitledShow,
    badges: badgesOf(show, moment),
    update: earlier && !show.isPending ? fetching : null,
    notes: [
      describeShow(item, moment),
      ...(show.isPending ? [showLifecycleCopy(snapshot.locale).pendingDownloadReady] : []),
    ],
    buttons: show.isDownloading ? [...buttons, ...cancelButton(show, moment)] : buttons,
    menu: menuOf(show, { main: buttons[0], fetching }, moment),
    marks: {
      "data-job-id": item.jobId,
      "data-package-id": cached?.packageId,
      "data-offline-password-ready": cached?.offlinePasswordReady,
      "data-active": moment.isActive(cached) || undefined,
      "data-ready": activeRevision || undefined,
      "data-update-available": show.updateAvailable || undefined,
    },
    ...(show.isDownloading && { downloadedShare }),
  };
}

/**
 * A ready badge and a copy warning exclude each other, since `activeRevision` requires a ready
 * copy. The update badge can stand beside the warning, or alone when an earlier revision is still
 * usable.
 */
function badgesOf(
  { cached, isCopyReady, activeRevision, updateAvailable }: CloudShow,
  moment: ListMoment,
): readonly ShowBadge[] {
  if (!cached) return [{ kind: "warning", text: showPickerCopy(moment.snapshot.locale).needsSync }];
  return [
    ...(updateAvailable ? [{ kind: "update", text: moment.copy.updateAvailableRevision } as const] : []),
    ...(activeRevision ? readyBadges(cached, moment) : []),
    ...(isCopyReady ? [] : [copyWarning(cached, moment)]),
  ];
}

/** Opens the show if its newest revision is on this computer, and downloads that revision otherwise. */
function fetchButton(
  { cached, activeRevision, updateAvailable, isDownloading }: CloudShow,
  moment: ListMoment,
): ShowButton {
  const { copy, isListBusy, isRestoring, isEndUnfinished, isOnView, isConnected, isActive } = moment;
  const isBusy = isListBusy || isRestoring || isEndUnfinished;
  // Opening a current copy needs no connection, but is blocked while another show is on view.
  // Downloading needs the connection instead.
  const disabled = isBusy || (activeRevision ? isOnView && !isActive(cached) : !isConnected);
  // The button of a show that is already open stays enabled even while the list is busy, so the
  // operator can get back to it.
  if (activeRevision) {
    return {
      action: "console",
      label: isDownloading ? copy.downloadingCloud : moment.openLabel(cached),
      sign: "→",
      disabled: disabled && !moment.isOpen(cached),
    };
  }
  const label = updateAvailable ? copy.activateUpdate : copy.downloadCloud;
  // A project without a copy uses `sync`, one with an outdated or unusable copy `activate-update`.
  return {
    action: updateAvailable ? "activate-update" : "sync",
    label: isDownloading ? copy.downloadingCloud : label,
    sign: "⟳",
    disabled,
  };
}

/** Opens the earlier revision on this computer while a newer one is available. */
function earlierRevisionButton(
  { cached, isCopyReady, updateAvailable }: CloudShow,
  { copy, isDownloading, isEndUnfinished, isOnView, isActive, isOpen, openLabel }: ListMoment,
): ShowButton | null {
  const isOffered = updateAvailable && isCopyReady;
  // During a download or an unfinished end, the earlier revision is offered only if it is the one
  // already open. When this returns null, the download button becomes the main button unless a
  // pending one takes its place.
  if (!isOffered || ((isDownloading || isEndUnfinished) && !isOpen(cached))) return null;
  return {
    action: "cached-console",
    label: openLabel(cached),
    sign: "→",
    disabled: isOnView && !isActive(cached),
    hint: copy.readyOnMac,
  };
}

function pendingButton({ snapshot, isOnView, isEndUnfinished }: ListMoment): ShowButton {
  const { openPendingDownload, pendingDownloadBlocked } = showLifecycleCopy(snapshot.locale);
  // The hint explains only the block by a show on view. An unfinished end disables the button
  // without a hint.
  return {
    action: "activate-pending",
    label: openPendingDownload,
    sign: "→",
    disabled: isOnView || isEndUnfinished,
    hint: isOnView ? pendingDownloadBlocked : undefined,
  };
}

/**
 * Returns a list so that the caller can spread it. It is empty while the download can't be
 * cancelled.
 */
function cancelButton({ isCopyReady }: CloudShow, { copy, snapshot }: ListMoment): readonly ShowButton[] {
  if (!snapshot.cloudPackages.cancelAvailable) return [];
  // Without a usable copy, the label "Keep current" would be wrong.
  const label = isCopyReady ? copy.cancelUpdate : copy.cancel;
  return [{ action: "cancel-download", label, disabled: false }];
}

function menuOf(
  { item, cached, activeRevision }: CloudShow,
  { main, fetching }: { readonly main: ShowButton | undefined; readonly fetching: ShowButton },
  moment: ListMoment,
): readonly ShowButton[] {
  const { copy, isConnected, isListBusy, isRestoring, isEndUnfinished, snapshot } = moment;
  const isCorrected = snapshot.cloudPackages.contentUpdate?.jobId === item.jobId;
  // Downloading the current revision again is blocked while a content update for the same job
  // exists, besides the usual busy states.
  const mayResync = isConnected && !isListBusy && !isRestoring && !isEndUnfinished && !isCorrected;
  // Without a copy and without a script, the menu would be empty. It then repeats the download,
  // disabled under the same conditions as the main download button. An outdated copy gets no such
  // entry, because its row already offers the update.
  const isOnlyEntry = !cached && !item.scriptId;
  return [
    ...(cached ? copyEntries(cached, main, moment) : []),
    ...(activeRevision || isOnlyEntry
      ? [
          {
            action: "resync",
            label: copy.downloadCloud,
            disabled: activeRevision ? !mayResync : fetching.disabled,
          } as const,
        ]
      : []),
    ...(item.scriptId
      ? [{ action: "editor", label: copy.editInLanternquill, disabled: moment.isOutputOpen } as const]
      : []),
  ];
}

/** Row of a project whose captions haven't been deployed yet. */
export function undeployedProjectRow(
  { projectId, projectName }: UndeployedProject,
  { copy, isOutputOpen }: ListMoment,
): ShowRow {
  // There is no package yet, so the job and the copy are null and the menu is empty. The one
  // button leads to the deployment and is disabled while the output is open.
  return {
    kind: "undeployed",
    jobId: null,
    projectId,
    cached: null,
    title: projectName,
    badges: [{ kind: "warning", text: copy.deploymentRequired }],
    update: null,
    notes: [copy.deploymentRequiredHint],
    buttons: [{ action: "deployment", label: copy.openDeployment, disabled: isOutputOpen }],
    menu: [],
    marks: { "data-project-id": projectId, "data-deployment-required": true },
  };
}
