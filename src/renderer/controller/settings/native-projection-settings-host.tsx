import { createRoot } from "react-dom/client";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { NativeProjectionSettings, type NativeProjectionSettingsProps } from "./native-projection-settings";
import { showIdentity } from "./settings-files";

type ProjectionSettingsOptions = Omit<NativeProjectionSettingsProps, "snapshot" | "active"> & {
  readonly root: HTMLElement;
};

export type ProjectionSettingsPanel = {
  readonly render: (snapshot: DodazezevSnapshot, active: boolean) => void;
};

/** Creates the surface on which the operator sets up the outputs of the open show. */
export function createProjectionSettingsPanel(options: ProjectionSettingsOptions): ProjectionSettingsPanel {
  // Reported like an uncaught error, so that the diagnostics log contains its position.
  const root = createRoot(options.root, { onCaughtError: (error) => reportError(error) });
  let drawnShow: string | null = null;
  let wasActive = false;
  return {
    render: (snapshot, active) => {
      const isOpen = snapshot.package !== null;
      const show = showIdentity(snapshot);
      const isSameShow = isOpen && show === drawnShow;
      options.root.hidden = !isOpen;
      // Don't render while hidden, because that would delay every cue of the show.
      if (!active && !wasActive && isSameShow) return;
      wasActive = active;
      // Unmount when another show is opened, because the editor's state belongs to the old one.
      const isDrawn = isOpen && (active || isSameShow);
      drawnShow = isDrawn ? show : null;
      root.render(
        isDrawn && <NativeProjectionSettings key={show} {...options} snapshot={snapshot} active={active} />,
      );
    },
  };
}
