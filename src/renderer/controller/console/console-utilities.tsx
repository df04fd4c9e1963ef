/*
 * Shows the low glare switch and the shortcut editor from one console moment. Both are active only
 * while the console is the selected surface. A new brightness goes to the bridge as an operator
 * action, and the switch takes its value from the snapshot's operator options. Low glare needs a
 * ready local status, whereas the shortcuts are locked for as long as the show is live.
 */
import { getDozCopy } from "@lanternquill/shared-ui/operator-console/copy/doz-copy";
import { LowGlareControl } from "@lanternquill/shared-ui/operator-console/preferences/low-glare-control";
import { ShortcutSettingsControl } from "@lanternquill/shared-ui/operator-console/preferences/shortcut-settings-control";
import { dodazezevCopy } from "../../../common/texts/dodazezev-copy";
import type { ConsoleMoment } from "./console-moment";

/** Settings for the operator's comfort: the console's brightness and its keyboard shortcuts. */
export function ConsoleUtilities({ moment }: { readonly moment: ConsoleMoment }) {
  const { snapshot, options, isLive, selectedSurface } = moment;
  const copy = dodazezevCopy(snapshot.locale);
  const isReady = snapshot.localStatus === "ready";
  const isShown = selectedSurface === "console";
  // Without a package both ids are undefined, so the key below stays the same text until a show
  // arrives, and the control then mounts anew.
  const { projectId, showId } = snapshot.package ?? {};
  return (
    <>
      <LowGlareControl
        // Each show has its own option, which only sets the brightness when the control mounts.
        key={`${projectId} ${showId}`}
        active={snapshot.projection.operatorOptions.lowGlareMode}
        surfaceActive={isShown}
        disabled={!isReady}
        disabledReason={isReady ? undefined : copy.calibrationHint}
        label={getDozCopy(snapshot.locale).projectionV1.operatorShell.controlChannelBar.lowGlareMode}
        onActiveChange={(active) =>
          void options.runOutputAction(
            () => options.bridge.applyOperatorAction({ type: "set_low_glare_mode", active }),
            "set_low_glare_mode",
          )
        }
      />
      <ShortcutSettingsControl
        active={isShown}
        copy={copy}
        locked={isLive}
        shortcutBindings={options.getShortcutBindings()}
        onSaveShortcutBindings={options.saveShortcutBindings}
      />
    </>
  );
}
