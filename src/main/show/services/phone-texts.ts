/** Corrected texts of a show, as the cloud names them. */
export interface ContentUpdateNotice {
  readonly jobId: string;
  /** An ISO 8601 time. */
  readonly updatedAt: string;
  /** Of the texts. */
  readonly contentRevision: number;
  readonly deploymentGeneration: number;
}

/** Which texts the audience's phones show, and how they go over to corrected ones. */
export interface PhoneTexts {
  /** The newest correction that this station has not taken in yet. */
  pendingContentUpdate(): ContentUpdateNotice | null;
  /** The pending correction, if the phones stay dark until the stage shows it. */
  requiredContentUpdate(): ContentUpdateNotice | null;
  /** Notes a correction that the cloud has not announced by itself. */
  stageSubtitleRevision(update: ContentUpdateNotice): void;
  /** The phones keep their old texts: the correction was taken back. */
  withdrawSubtitleRevision(update: ContentUpdateNotice): void;
  /** Makes the phones dark where they could show a wrong line meanwhile. False when the texts must not change now. */
  prepareContentUpdateApply(): Promise<boolean>;
  /** The texts did not change after all. */
  cancelContentUpdateApply(): Promise<void>;
  /** The station shows these texts now. True when the phones are in step with it again. */
  applyPendingContentRevision(update: ContentUpdateNotice): Promise<boolean>;
}
