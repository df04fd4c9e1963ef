import { showLifecycleCopy } from "@lanternquill/shared-ui/operator-console/copy/show-lifecycle-copy";
import type { SubtitleUpdate } from "@lanternquill/shared-ui/operator-console/subtitle-update/subtitle-update";
import { useEffect, useState } from "react";
import type { ControllerBridge } from "../../../common/contract/controller-bridge";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { dodazezevCopy } from "../../../common/texts/dodazezev-copy";

type SubtitleBridge = Pick<ControllerBridge, "activatePendingCloudPackage" | "downloadCloudPackage">;

/**
 * Where corrections come from: those that wait for the operator's approval, else those that the phones show already.
 */
export function useSubtitleUpdate(bridge: SubtitleBridge, snapshot: DodazezevSnapshot): SubtitleUpdate {
  const { operatorUpdate } = snapshot.cloudPackages;
  const isAsked = operatorUpdate?.enabled || operatorUpdate?.applying;
  const isIdle = !operatorUpdate?.applying && !operatorUpdate?.pending;
  const contentUpdate = useContentUpdate(bridge, snapshot, isIdle);
  // What has been taken in leaves the snapshot before the answer comes, and the operator still waits for that.
  const isContentUpdateTold = contentUpdate.enabled || contentUpdate.outcome !== null;
  if (!operatorUpdate || !isAsked) return contentUpdate;
  if (contentUpdate.applying || (isIdle && isContentUpdateTold)) return { ...contentUpdate, enabled: true };

  const { pending, canApply } = operatorUpdate;
  const jobId = snapshot.package?.jobId;
  const apply = (id: string) => {
    // How it goes is told by the next snapshots.
    if (jobId !== undefined) bridge.activatePendingCloudPackage(jobId, id).catch(() => undefined);
  };
  return {
    ...operatorUpdate,
    waitingReason: showLifecycleCopy(snapshot.locale).contentUpdateWaiting,
    apply,
    check: () => {
      if (canApply && pending) apply(pending.id);
    },
  };
}

/** The corrected texts that were fetched for the open show, or could not be. */
function useContentUpdate(
  bridge: SubtitleBridge,
  { locale, cloudPackages: { contentUpdate } }: DodazezevSnapshot,
  isAlone: boolean,
): SubtitleUpdate {
  const [isBusy, setIsBusy] = useState(false);
  const [outcome, setOutcome] = useState<SubtitleUpdate["outcome"]>(null);
  useEffect(() => {
    // It must not pass for the outcome of an approval that came after it.
    if (!isAlone && outcome !== null) setOutcome(null);
  }, [isAlone, outcome]);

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
      // Nobody knows how it went: the next snapshot shows it.
    } finally {
      setIsBusy(false);
    }
  };
  const isDownloading = contentUpdate?.status === "downloading";
  return {
    enabled: contentUpdate !== null,
    pending: contentUpdate && { id: contentUpdate.jobId },
    applying: isBusy,
    progress: isBusy ? "updating" : null,
    error: null,
    checkError: null,
    outcome,
    canApply: contentUpdate?.status === "error" || (contentUpdate?.canApply ?? false),
    waitingReason: isDownloading
      ? dodazezevCopy(locale).downloadingCloud
      : showLifecycleCopy(locale).contentUpdateWaiting,
    apply: () => void run(),
    check: () => undefined,
  };
}
