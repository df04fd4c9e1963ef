import { type ReactNode, useSyncExternalStore } from "react";
import { OperatorControlChannelBar } from "./operator-control-channel-bar";
import { OperatorCuePanel } from "./operator-cue-panel";
import type { OperatorHost } from "./operator-host";
import { OperatorPreviewPanel } from "./operator-preview-panel";
import { OperatorShellHeader } from "./operator-shell-header";
import { releasePointerFocus } from "./pointer-focus";

type SharedOperatorConsoleProps = {
  readonly host: OperatorHost;
  /** Shown between the header and the cues. */
  readonly notice?: ReactNode;
};

export function SharedOperatorConsole({ host, notice }: SharedOperatorConsoleProps) {
  const { live, lowGlare, shellTone, model } = useSyncExternalStore(host.state.subscribe, host.state.current);
  const { actions } = host;

  const classes = ["doz-operator-shell"];
  if (live) classes.push("doz-operator-shell--live");
  if (lowGlare) classes.push("doz-operator-shell--low-glare");
  classes.push(shellTone);
  return (
    // biome-ignore lint/a11y: the click is heard after the control that it belongs to has acted
    <div
      className={classes.join(" ")}
      data-show-live={live}
      data-low-glare={lowGlare}
      onClick={releasePointerFocus}
    >
      <OperatorShellHeader {...model.header} {...actions.header} />
      {notice}
      <div className="lnq-operator-console-workspace">
        <OperatorCuePanel {...model.cue} {...actions.cue} />
        <OperatorPreviewPanel {...model.preview} {...actions.preview} />
      </div>
      <OperatorControlChannelBar {...model.controls} {...actions.controls} />
    </div>
  );
}
