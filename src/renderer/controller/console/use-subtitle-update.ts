import { showLifecycleCopy } from "@lanternquill/shared-ui/operator-console/copy/show-lifecycle-copy";
import type { SubtitleUpdate } from "@lanternquill/shared-ui/operator-console/subtitle-update/subtitle-update";
import { useEffect, useState } from "react";
import type { ControllerBridge } from "../../../common/contract/controller-bridge";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { dodazezevCopy } from "../../../common/texts/dodazezev-copy";
import { cloudFailureMessage } from "../../../common/texts/failure-messages";

type SubtitleBridge = Pick<ControllerBridge, "activatePendingCloudPackage" | "downloadCloudPackage">;

/**
 * Subtitle corrections for the console. There are two kinds: `operatorUpdate` needs the operator's approval before it
 * reaches the phones, and `contentUpdate` was downloaded for the open show. The console shows `contentUpdate` if
 * approvals aren't available, while it is being applied, and as long as no approval is pending or in progress.
 * Otherwise it shows `operatorUpdate`.
 */
export function useSubtitleUpdate(bridge: SubtitleBridge, snapshot: DodazezevSnapshot): SubtitleUpdate {
  const { operatorUpdate } = snapshot.cloudPackages;
  const needsApproval = operatorUpdate?.enabled || operatorUpdate?.applying;
  const isApprovalIdle = !operatorUpdate?.applying && !operatorUpdate?.pending;
  const contentUpdate = useContentUpdate(bridge, snapshot, isApprovalIdle);
  // An applied correction leaves the snapshot before the request is answered, and the operator still waits for that.
  const isContentUpdateShown = contentUpdate.enabled || contentUpdate.outcome !== null;
  if (!operatorUpdate || !needsApproval) return contentUpdate;
  if (contentUpdate.applying || (isApprovalIdle && isContentUpdateShown))
    return { ...contentUpdate, enabled: true };

  const { pending, canApply } = operatorUpdate;
  const jobId = snapshot.package?.jobId;
  const apply = (id: string) => {
    // The next snapshots show the progress and any failure.
    if (jobId !== undefined) bridge.activatePendingCloudPackage(jobId, id).catch(() => undefined);
  };
  return {
    ...operatorUpdate,
    controlsPaused: contentUpdate.controlsPaused,
    waitingReason: showLifecycleCopy(snapshot.locale).contentUpdateWaiting,
    failureHint: contentUpdate.failureHint,
    apply,
    check: () => {
      if (canApply && pending) apply(pending.id);
    },
  };
}

/** Corrections that were downloaded for the open show, or failed to download. */
function useContentUpdate(
  bridge: SubtitleBridge,
  { locale, localStatus, cloudPackages: { contentUpdate, failure } }: DodazezevSnapshot,
  isApprovalIdle: boolean,
): SubtitleUpdate {
  const [isBusy, setIsBusy] = useState(false);
  const [outcome, setOutcome] = useState<SubtitleUpdate["outcome"]>(null);
  useEffect(() => {
    // Otherwise this outcome would look like that of a later approval.
    if (!isApprovalIdle && outcome !== null) setOutcome(null);
  }, [isApprovalIdle, outcome]);

  const run = async () => {
    if (!contentUpdate || isBusy) return;
    const { jobId, status } = contentUpdate;
    setIsBusy(true);
    setOutcome(null);
    try {
      const request = status === "error" ? bridge.downloadCloudPackage : bridge.activatePendingCloudPackage;
      const { ok } = await request(jobId);
      setOutcome(ok ? { status: "applied" } : { status: "retained", pendingId: jobId });
    } catch {
      // The outcome is unknown. The next snapshot shows it.
    } finally {
      setIsBusy(false);
    }
  };
  const isDownloading = contentUpdate?.status === "downloading";
  return {
    enabled: contentUpdate !== null,
    pending: contentUpdate && { id: contentUpdate.jobId },
    applying: isBusy,
    controlsPaused: localStatus !== "ready",
    progress: isBusy ? "updating" : null,
    error: null,
    checkError: null,
    outcome,
    canApply: contentUpdate?.status === "error" || (contentUpdate?.canApply ?? false),
    waitingReason: isDownloading
      ? dodazezevCopy(locale).downloadingCloud
      : showLifecycleCopy(locale).contentUpdateWaiting,
    failureHint: failure?.kind === "wrong_date" ? cloudFailureMessage(locale, "wrongDate") : "",
    apply: () => void run(),
    check: () => undefined,
  };
}
