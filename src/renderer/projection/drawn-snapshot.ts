import type { ProjectionOutputSnapshot } from "../../common/contract/projection-snapshot";

/** What the page shows, and what its controls go by: a change counts once the main process has sent it back. */
export class DrawnSnapshot {
  latestSnapshot: ProjectionOutputSnapshot | null = null;

  get locale(): string {
    return this.latestSnapshot?.locale ?? "en";
  }

  get quickControlsAvailable(): boolean {
    return this.latestSnapshot?.quickControls.enabled ?? false;
  }
}
