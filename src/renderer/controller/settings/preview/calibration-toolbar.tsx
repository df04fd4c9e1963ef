import { getDozCopy } from "@lanternquill/shared-ui/operator-console/copy/doz-copy";
import { ProjectionSettingsActionButton } from "@lanternquill/shared-ui/projection-settings/action-button";
import type { Calibration, CalibrationMode } from "./use-calibration";

type ProjectionSetupCalibrationToolbarProps = {
  readonly locale: string;
  readonly calibration: Calibration;
};

export function ProjectionSetupCalibrationToolbar({
  locale,
  calibration: { mode, toggle },
}: ProjectionSetupCalibrationToolbarProps) {
  const { sections, actions } = getDozCopy(locale).projectionV1.projectionSetup;
  const tests: readonly (readonly [CalibrationMode, string])[] = [
    ["safe_area", actions.showSafeAreaGuide],
    ["test_card", actions.showTestCard],
    ["cue", actions.testCurrentCue],
    ["blackout", actions.testBlackout],
  ];
  return (
    <section className="settings-section calibration-toolbar">
      <h2>{sections.calibrationTests}</h2>
      {tests.map(([test, label]) => (
        <ProjectionSettingsActionButton
          key={test}
          isPrimary={mode === test}
          isPressed={mode === test}
          onClick={() => void toggle(test)}
        >
          {label}
        </ProjectionSettingsActionButton>
      ))}
    </section>
  );
}
