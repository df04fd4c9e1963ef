import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type { ProjectionSettings } from "@lanternquill/projection-core/settings/output-setup";
import {
  SAFE_MODE_MAX_LINES,
  type SettingsEdit,
} from "@lanternquill/shared-ui/projection-settings/settings-edits";
import type { UpdateProjectionSettingsRequest } from "../../../common/contract/requests/settings-requests";
import { calculateNativeProjectionAutoFit } from "../../../common/projection-auto-fit";
import { askPreview, type PreviewBridge } from "../ask-preview";

type FittedSettings =
  | { readonly settings: ReadonlyMap<ProjectionOutputId, ProjectionSettings> }
  | { readonly settings: null; readonly failureCode: string | null };

/** Applies `prepare` to each screen, and sets the largest text size at which the show's longest cue fits. */
export async function fitSettings(
  bridge: PreviewBridge,
  requests: readonly UpdateProjectionSettingsRequest[],
  prepare: SettingsEdit,
): Promise<FittedSettings> {
  const answers = await Promise.all(
    requests.map(async ({ outputId, ...own }) => {
      const { preset, setup } = prepare(own);
      // Safe mode limits the number of lines, whatever the output has stored.
      const maxLines = setup.bestModeEnabled ? SAFE_MODE_MAX_LINES : preset.maxLines;
      const answer = await askPreview(bridge, "settings", { outputId, target: "longest", maxLines });
      return { outputId, preset, setup, maxLines, ...answer };
    }),
  );
  const settings = new Map<ProjectionOutputId, ProjectionSettings>();
  for (const { outputId, preset, setup, maxLines, preview, failureCode } of answers) {
    if (!preview) return { settings: null, failureCode };
    const measured = { preset: { ...preset, maxLines }, setup };
    const { fontSizePx } = calculateNativeProjectionAutoFit(measured, preview.visualUnits);
    settings.set(outputId, {
      preset: { ...preset, fontSizePx },
      setup: { ...setup, fontSizeMode: "auto" },
    });
  }
  return { settings };
}
