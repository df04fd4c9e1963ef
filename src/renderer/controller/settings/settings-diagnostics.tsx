/*
 * Renders the status part of the settings: the three scales and the save state, a notice for
 * outputs that came back black, and a collapsible section with the display, the caller's list, the
 * readiness panel and a restore button. The values come in through the props and are turned into
 * text on each render. The component changes nothing itself; its two buttons call `onReactivate`
 * and `onRestorePreset`, and the caller does the work.
 */
import { getDozCopy } from "@lanternquill/shared-ui/operator-console/copy/doz-copy";
import { ProjectionSettingsActionButton } from "@lanternquill/shared-ui/projection-settings/action-button";
import type { PresetStatus } from "@lanternquill/shared-ui/projection-settings/preset-toolbar";
import type { ReactNode } from "react";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { dodazezevCopy } from "../../../common/texts/dodazezev-copy";
import { outputName } from "../outputs/output-name";
import type { SettingsScales } from "./settings-scales";
import { ShowReadinessPanel } from "./show-readiness-panel";
import type { EditedOutput } from "./use-settings-editor";

type SettingsDiagnosticsProps = {
  readonly snapshot: DodazezevSnapshot;
  readonly selected: EditedOutput;
  readonly scales: SettingsScales;
  readonly saveState: Pick<PresetStatus, "label" | "tone">;
  readonly onReactivate: () => void;
  readonly onRestorePreset: () => void;
  /**
   * When false, the restore button is disabled and its tooltip explains why with the "not saved"
   * text.
   */
  readonly isRestorable: boolean;
  /** The list of outputs and their displays. */
  readonly children: ReactNode;
};

/** Shows whether everything is ready, and how to fix what isn't. */
export function SettingsDiagnostics(props: SettingsDiagnosticsProps) {
  const { snapshot, selected, scales, saveState, isRestorable } = props;
  const { locale, displays, projection } = snapshot;
  const copy = dodazezevCopy(locale);
  const { sections, actions, presetStatus } = getDozCopy(locale).projectionV1.projectionSetup;
  // Undefined if the output's display isn't in the snapshot's list, for example after it was
  // unplugged. The section then shows a dash instead of a name and size.
  const display = displays.find(({ id }) => id === selected.output.displayId);
  // Both conditions matter: a closed output is left out even if its recovery value is still set.
  // All outputs are checked, not just the selected one, because the single button below names
  // every one of them.
  const restarted = projection.outputs
    .filter(({ open, recovery }) => open && recovery === "output_reopened_black")
    .map(({ outputId }) => outputName(outputId, locale));
  return (
    <>
      <div className="settings-scales">
        <p>{[scales.canvas, scales.preview, scales.output].join(" · ")}</p>
        <p className="settings-status" data-tone={saveState.tone}>
          {saveState.label}
        </p>
      </div>
      {restarted.length > 0 && (
        <div className="settings-recovery" role="status">
          <p>{restarted.map((name) => `${name} · ${copy.recoveryBlack}`).join(" · ")}</p>
          <ProjectionSettingsActionButton isPrimary onClick={props.onReactivate}>
            {`${copy.reactivate} · ${restarted.join(", ")}`}
          </ProjectionSettingsActionButton>
        </div>
      )}
      <details className="settings-section">
        <summary>{sections.diagnostics}</summary>
        <div className="settings-diagnostics">
          <div>
            <h2>{copy.display}</h2>
            <p>{display ? `${display.label} · ${display.bounds.width}×${display.bounds.height}` : "—"}</p>
          </div>
          {props.children}
          <ShowReadinessPanel snapshot={snapshot} />
          <ProjectionSettingsActionButton
            disabled={!isRestorable}
            title={isRestorable ? undefined : presetStatus.notSaved.detail}
            onClick={props.onRestorePreset}
          >
            {actions.restoreShowPreset}
          </ProjectionSettingsActionButton>
        </div>
      </details>
    </>
  );
}
