/** A video stage as it stands in the file of a saved workspace. */
export type SavedStage = {
  /** As saved, with any space around it. */
  readonly stageName: string;
  readonly stageId: string;
  readonly viewportId: string;
};
