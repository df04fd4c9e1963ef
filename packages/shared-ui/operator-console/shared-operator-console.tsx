/*
 * Lays out the operator console from a snapshot of the host's state. Each part receives its own
 * slice of the model together with the matching actions, and the memoized parts skip a render in
 * which none of their props changed. All parts but the control bar are wrapped in a `PartBoundary`
 * here, so one that can't be drawn doesn't take the others with it.
 */
import { memo, type ReactNode, useRef, useSyncExternalStore } from "react";
import { OperatorControlChannelBar } from "./control-bar/operator-control-channel-bar";
import { OperatorCuePanel } from "./cues/operator-cue-panel";
import { CONSOLE_TITLE_ID, OperatorShellHeader } from "./header/operator-shell-header";
import type { OperatorHost } from "./operator-host";
import { PartBoundary } from "./part-boundary";
import { OperatorPreviewPanel } from "./previews/operator-preview-panel";
import { useFocusHome } from "./use-focus-home";

// The host renders its notice before it updates the console's data. Until then, the panels needn't render again.
const Header = memo(OperatorShellHeader);
const CuePanel = memo(OperatorCuePanel);
const PreviewPanel = memo(OperatorPreviewPanel);
const ControlBar = memo(OperatorControlChannelBar);

type SharedOperatorConsoleProps = {
  readonly host: OperatorHost;
  /** Shown between the header and the cues. */
  readonly notice?: ReactNode;
};

export function SharedOperatorConsole({ host, notice }: SharedOperatorConsoleProps) {
  // React compares snapshots by identity, so `current` must return the same object until the state
  // changes, or rendering would never settle. Both functions are passed without their object and
  // can't rely on `this`.
  const { live, lowGlare, shellTone, model } = useSyncExternalStore(host.state.subscribe, host.state.current);
  const { actions } = host;
  // The ref objects stay the same across renders, so passing them on doesn't defeat `memo`.
  const notices = useRef<HTMLDivElement>(null);
  const transport = useRef<HTMLDivElement>(null);
  // A model that doesn't say whether its surface is active counts as active.
  useFocusHome(transport, model.header.surfaceActive ?? true);

  const classes = ["doz-operator-shell"];
  if (live) classes.push("doz-operator-shell--live");
  if (lowGlare) classes.push("doz-operator-shell--low-glare");
  classes.push(shellTone);
  return (
    <div
      // In an application, a screen reader leaves the keys to the page. Here they run the show.
      role="application"
      aria-labelledby={CONSOLE_TITLE_ID}
      className={classes.join(" ")}
      data-show-live={live}
      data-low-glare={lowGlare}
    >
      <PartBoundary>
        <Header {...model.header} {...actions.header} />
      </PartBoundary>
      <div ref={notices} className="lnq-operator-console-notices">
        <PartBoundary>{notice}</PartBoundary>
      </div>
      <div className="lnq-operator-console-workspace">
        <PartBoundary>
          <CuePanel {...model.cue} {...actions.cue} notices={notices} />
        </PartBoundary>
        <PartBoundary>
          <PreviewPanel {...model.preview} {...actions.preview} />
        </PartBoundary>
      </div>
      <ControlBar {...model.controls} {...actions.controls} transport={transport} />
    </div>
  );
}
