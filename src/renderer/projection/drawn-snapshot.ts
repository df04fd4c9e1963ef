import type { ProjectionOutputSnapshot } from "../../common/contract/projection-snapshot";

/** Snapshot on the screen. The toolbar uses it too, so a change only shows once the main process has confirmed it. */
export class DrawnSnapshot {
  latestSnapshot: ProjectionOutputSnapshot | null = null;

  get locale(): string {
    return this.latestSnapshot?.locale ?? "en";
  }

  get quickControlsAvailable(): boolean {
    return this.latestSnapshot?.quickControls.enabled ?? false;
  }
}
