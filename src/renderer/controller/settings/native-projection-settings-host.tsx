import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import { projectionSettingsSharedCopy } from "@lanternquill/projection-core/settings/projection-settings-copy";
import type { ProjectionSetup } from "@lanternquill/projection-core/settings/setup-schema";
import { useState } from "react";
import { createRoot } from "react-dom/client";
import type { DodazezevActionResult } from "../../../common/contract/action-result";
import type { ControllerBridge } from "../../../common/contract/controller-bridge";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { presentSettingsFailure } from "../../copy/action-failures";
import { dodazezevCopy } from "../../copy/dodazezev-copy";
import { type DisplaySelections, ProjectionOutputMapping } from "./projection-output-mapping";
import { ScreenCount } from "./screen-count";

type ProjectionSettingsOptions = {
  readonly root: HTMLElement;
  readonly bridge: ControllerBridge;
  readonly onReturnToConsole: () => void;
  /** Takes a finished line; an empty one clears the last. */
  readonly reportError: (message: string) => void;
};

export type ProjectionSettingsPanel = {
  readonly render: (snapshot: DodazezevSnapshot, active: boolean) => void;
};

/** Prepares the outputs of the open show. */
export function createProjectionSettingsPanel(options: ProjectionSettingsOptions): ProjectionSettingsPanel {
  const root = createRoot(options.root);
  return {
    render: (snapshot) => {
      options.root.hidden = snapshot.package === null;
      const show = `${snapshot.package?.packageId}:${snapshot.package?.revisionId}`;
      // The operator's choices end with the show that they were made for.
      root.render(<NativeProjectionSettings key={show} {...options} snapshot={snapshot} />);
    },
  };
}

type NativeProjectionSettingsProps = Omit<ProjectionSettingsOptions, "root"> & {
  readonly snapshot: DodazezevSnapshot;
};

function NativeProjectionSettings({
  bridge,
  snapshot,
  onReturnToConsole,
  reportError,
}: NativeProjectionSettingsProps) {
  const [selections, setSelections] = useState<DisplaySelections>({});
  if (!snapshot.package) return null;
  const { locale, phase, projection } = snapshot;
  const copy = dodazezevCopy(locale);

  const report = (result: DodazezevActionResult | undefined, operation: string) =>
    reportError(result ? presentSettingsFailure(copy.actionFailed, result, operation) : "");
  const selectDisplay = async (outputId: ProjectionOutputId, displayId: string) => {
    setSelections((chosen) => ({ ...chosen, [outputId]: displayId }));
    const result = await bridge.rememberProjectionDisplay(outputId, displayId).catch(
      (): DodazezevActionResult => ({
        ok: false,
        code: "internal_error",
        diagnosticCode: "DODAZEZEV_SETTINGS_SAVE_DISPLAY_FAILED",
      }),
    );
    if (!result.ok) report(result, "save");
  };
  const setScreenCount = async (screenCount: ProjectionSetup["screenCount"]) => {
    const results = await Promise.all(
      projection.outputs.map(({ outputId, settings: { preset, setup } }) =>
        bridge
          .updateProjectionSettings({ outputId, preset, setup: { ...setup, screenCount } })
          .catch((): DodazezevActionResult => ({ ok: false, code: "internal_error" })),
      ),
    );
    report(
      results.find(({ ok }) => !ok),
      "apply",
    );
  };

  return (
    <div className="projection-settings">
      <header>
        <h1>
          {projectionSettingsSharedCopy(locale).title}
          {phase === "live" && ` · ${copy.live}`}
        </h1>
        <button type="button" className="button" onClick={onReturnToConsole}>
          {copy.returnToConsole}
        </button>
      </header>
      <ScreenCount snapshot={snapshot} onSelect={(count) => void setScreenCount(count)} />
      <ProjectionOutputMapping
        bridge={bridge}
        snapshot={snapshot}
        selections={selections}
        onSelectDisplay={(outputId, displayId) => void selectDisplay(outputId, displayId)}
        reportError={reportError}
      />
    </div>
  );
}
