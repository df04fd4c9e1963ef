import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import { ProjectionSettingsActionButton } from "@lanternquill/shared-ui/projection-settings/action-button";
import { projectionOutputAvailabilityCopy } from "../../../../common/texts/failure-messages";
import { outputName } from "../../outputs/output-name";

type ChooseDisplayButtonProps = { readonly outputId: ProjectionOutputId; readonly locale: string };

/** Scrolls to the list of displays at the end of the page, after an output failed to open. */
export function ChooseDisplayButton({ outputId, locale }: ChooseDisplayButtonProps) {
  return (
    <div className="settings-recovery">
      <ProjectionSettingsActionButton isPrimary onClick={() => showDisplaysOf(outputId)}>
        {`${outputName(outputId, locale)} · ${projectionOutputAvailabilityCopy(locale).chooseDisplay}`}
      </ProjectionSettingsActionButton>
    </div>
  );
}

function showDisplaysOf(outputId: ProjectionOutputId): void {
  const displays = document.getElementById(displayChooserId(outputId));
  const section = displays?.closest("details");
  if (section) section.open = true;
  displays?.scrollIntoView({ block: "center" });
  displays?.focus();
}

export function displayChooserId(outputId: ProjectionOutputId): string {
  return `output-display-${outputId}`;
}
