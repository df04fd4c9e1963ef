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

/** Prepares the outputs of the open show. */
export function createProjectionSettingsPanel(options: ProjectionSettingsOptions): ProjectionSettingsPanel {
  const root = createRoot(options.root);
  let drawnShow: string | null = null;
  let wasActive = false;
  return {
    render: (snapshot, active) => {
      const isOpen = snapshot.package !== null;
      const show = showIdentity(snapshot);
      const isSameShow = isOpen && show === drawnShow;
      options.root.hidden = !isOpen;
      // Behind the console it would cost every cue of the evening some time.
      if (!active && !wasActive && isSameShow) return;
      wasActive = active;
      // The operator's choices end with the show that they were made for.
      const isDrawn = isOpen && (active || isSameShow);
      drawnShow = isDrawn ? show : null;
      root.render(
        isDrawn && <NativeProjectionSettings key={show} {...options} snapshot={snapshot} active={active} />,
      );
    },
  };
}
