import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type { ProjectionSettings } from "@lanternquill/projection-core/settings/output-setup";
import type { SettingsEdit } from "@lanternquill/shared-ui/projection-settings/settings-edits";
import type { UpdateProjectionSettingsRequest } from "../../../common/contract/requests/settings-requests";
import { calculateNativeProjectionAutoFit } from "../../../common/projection-auto-fit";
import { askPreview, type PreviewBridge } from "../ask-preview";

type FittedSettings =
  | { readonly settings: ReadonlyMap<ProjectionOutputId, ProjectionSettings> }
  | { readonly settings: null; readonly failureCode: string | null };

/** Applies `prepare` to each screen, and sets its automatic text size. */
export async function fitSettings(
  bridge: PreviewBridge,
  requests: readonly UpdateProjectionSettingsRequest[],
  prepare: SettingsEdit,
): Promise<FittedSettings> {
  const answers = await Promise.all(
    requests.map(async ({ outputId, ...own }) => ({
      outputId,
      ...prepare(own),
      ...(await askPreview(bridge, "settings", { outputId, target: "longest" })),
    })),
  );
  const settings = new Map<ProjectionOutputId, ProjectionSettings>();
  for (const { outputId, preset, setup, preview, failureCode } of answers) {
    if (!preview) return { settings: null, failureCode };
    const { fontSizePx } = calculateNativeProjectionAutoFit({ preset, setup }, preview.visualUnits);
    settings.set(outputId, {
      preset: { ...preset, fontSizePx },
      setup: { ...setup, fontSizeMode: "auto" },
    });
  }
  return { settings };
}
