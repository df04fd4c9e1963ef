import type { ImportedPackage } from "../../packages/imported-package";
import type { PackageImportContext, PackageImportService } from "../../packages/package-import";
import { countContentPackageChanges } from "../../packages/verification/content-changes";
import type { SyncedPackages } from "../../show/activation/synced-packages";
import { correctionLocked } from "../../show/locks";
import type { ContentUpdateNotice, PhoneScript } from "../../show/services/phone-script";
import type { ShowState } from "../../show/show-state";

interface ContentUpdateSurroundings {
  readonly show: ShowState;
  readonly shows: Pick<SyncedPackages, "correctScript">;
  readonly phoneScript: PhoneScript;
  readonly verifyArchive: PackageImportService["verifyArchive"];
}

/** Whether a correction can be applied now, and why not. */
type ContentApplyGate =
  | { readonly canApply: true }
  | { readonly canApply: false; readonly reasonKey: "safe_state_required" | "not_ready" };

export type ContentUpdateHandlers = ReturnType<typeof createContentUpdateHandlers>;

/** Connects corrections of the script with the running show. */
export function createContentUpdateHandlers({
  show,
  shows,
  phoneScript,
  verifyArchive,
}: ContentUpdateSurroundings) {
  const currentCue = () => {
    const { localProjectionIndex } = show.projectionState;
    return show.activePackage && localProjectionIndex !== null ? localProjectionIndex : null;
  };
  const isBlocked = () =>
    currentCue() === null || correctionLocked(show) || show.services.connectedControl.endBlocksMutation();

  /** True before the show and during an intermission, when the audience can't notice a new script. */
  const isSafe = () => {
    const { status, intermissionUntil, cloudLive, cloudBlackout } = show.services.connectedControl.snapshot();
    const isIntermission =
      status === "connected" && intermissionUntil !== null && intermissionUntil > Date.now();
    // If the program was quit during a show, the phones stay live, but black, until the next one begins.
    const arePhonesOff = cloudLive === false || cloudBlackout === true;
    return isIntermission || (!show.showLive && arePhonesOff);
  };

  return {
    /** A correction for another show is kept until that show is open. */
    isOpenShow: (jobId: string) => show.activePackage?.verified.manifest.source.jobId === jobId,

    /** Throws unless the archive corrects the script of the open show. Returns the number of changed cues. */
    async verifyContentUpdateArchive(archive: Uint8Array, context: PackageImportContext): Promise<number> {
      const verified = await verifyArchive(archive, context);
      const { activePackage } = show;
      const changes = activePackage && countContentPackageChanges(activePackage.verified, verified);
      const cue = activePackage?.verified.cues.cues[currentCue() ?? -1];
      if (changes === null || !cue) throw new Error("The update no longer matches the active show.");
      return changes;
    },

    requiredContentUpdate: () => phoneScript.requiredContentUpdate(),

    /** Whether the correction is still pending, and no newer one has replaced it. */
    isCurrentContentUpdate({
      jobId,
      deploymentGeneration,
      contentRevision,
    }: Omit<ContentUpdateNotice, "updatedAt">) {
      const pending = phoneScript.pendingContentUpdate();
      return (
        pending?.jobId === jobId &&
        pending.deploymentGeneration === deploymentGeneration &&
        pending.contentRevision <= contentRevision
      );
    },

    canApplyContentUpdateNow(): ContentApplyGate {
      if (!isSafe()) return { canApply: false, reasonKey: "safe_state_required" };
      const isConnected = show.services.connectedControl.snapshot().status === "connected";
      return isConnected && !isBlocked() ? { canApply: true } : { canApply: false, reasonKey: "not_ready" };
    },

    /** Also allowed during a live show, because the phones show this script already. */
    canInstallActivatedContentUpdateNow(): ContentApplyGate {
      return isBlocked() ? { canApply: false, reasonKey: "not_ready" } : { canApply: true };
    },

    /** Checks again whether it is safe: the operator may have continued the show meanwhile. */
    async prepareContentUpdateApply(): Promise<boolean> {
      if (!isSafe() || !(await phoneScript.prepareContentUpdateApply())) return false;
      if (isSafe()) return true;
      await phoneScript.cancelContentUpdateApply();
      return false;
    },
    cancelContentUpdateApply: () => phoneScript.cancelContentUpdateApply(),

    /** The operator's steps wait for `replace`, so that the audience doesn't see the old text of a line first. */
    async holdSteps(replace: () => Promise<void>): Promise<void> {
      const replacement = replace();
      show.scriptReplacement = replacement.catch(() => undefined);
      try {
        await replacement;
      } finally {
        show.scriptReplacement = null;
      }
    },

    /**
     * Replaces the script. The show continues at the same line. `isActivated` is true if the phones show the new script
     * already.
     */
    applyContentUpdate(
      imported: ImportedPackage,
      update: ContentUpdateNotice,
      { isActivated }: { readonly isActivated: boolean },
    ): void {
      shows.correctScript(imported);
      // The subtitle updates have brought the script to the phones, and will also resync them.
      if (isActivated && show.services.subtitleUpdates.busy) return;
      phoneScript
        .applyPendingContentRevision(update)
        .catch(() => console.warn("[dodazezev-control] DODAZEZEV_CONTENT_UPDATE_RESYNC_FAILED"));
    },
  };
}
