/** A correction of a show's script, as announced by the cloud. */
export interface ContentUpdateNotice {
  readonly jobId: string;
  /** ISO 8601. */
  readonly updatedAt: string;
  /** Revision of the corrected script. */
  readonly contentRevision: number;
  readonly deploymentGeneration: number;
}

export function isSameContentUpdate(
  a: Omit<ContentUpdateNotice, "updatedAt">,
  b: Omit<ContentUpdateNotice, "updatedAt">,
): boolean {
  return (
    a.jobId === b.jobId &&
    a.deploymentGeneration === b.deploymentGeneration &&
    a.contentRevision === b.contentRevision
  );
}

/** Which script the phones show, and how they change to a corrected one. */
export interface PhoneScript {
  /** The newest correction that isn't applied on this computer. */
  pendingContentUpdate(): ContentUpdateNotice | null;
  /** The pending correction, if the phones stay dark until the stage shows it. */
  requiredContentUpdate(): ContentUpdateNotice | null;
  /** Records a correction that the cloud hasn't announced by itself. */
  stageSubtitleRevision(update: ContentUpdateNotice): void;
  /** The correction was withdrawn, so the phones keep their script. */
  withdrawSubtitleRevision(update: ContentUpdateNotice): void;
  /**
   * Darkens phones that could show a wrong line during the change. Resolves to false if the script must not change now.
   */
  prepareContentUpdateApply(): Promise<boolean>;
  /** Lights the phones up again, because the script was not changed. */
  cancelContentUpdateApply(): Promise<void>;
  /** The stage shows this script now. Resolves to true when the phones are in step with it. */
  applyPendingContentRevision(update: ContentUpdateNotice): Promise<boolean>;
}
