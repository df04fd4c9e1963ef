import type { ProjectionSettings } from "@lanternquill/projection-core/settings/output-setup";
import { PROJECTION_SETUP_LIMITS } from "@lanternquill/projection-core/settings/setup-limits";
import type { ProjectionQuickAction } from "../../common/contract/projection-quick-action";

/** A change of an output's settings that the toolbar of its projection window offers. */
export type QuickEdit = Exclude<
  ProjectionQuickAction,
  { readonly type: "move_window" | "toggle_transparent_background" | "toggle_safe_area_guide" }
>;

export type FontSizes = {
  /** Automatic font size for the longest cue, with the output's own number of lines. */
  readonly automaticPx: number;
  /** Font size that the audience sees now, including the effect of safe mode. */
  readonly shownPx: number;
};

const { fontSizePx: FONT_SIZE, offsetPercent: OFFSET } = PROJECTION_SETUP_LIMITS;

/** Returns the changed settings, or null if the font sizes are needed but unknown. */
export function applyQuickEdit(
  { preset, setup }: ProjectionSettings,
  edit: QuickEdit,
  findFontSizes: () => FontSizes | null,
): ProjectionSettings | null {
  const withSetup = (change: Partial<ProjectionSettings["setup"]>) => ({
    preset,
    setup: { ...setup, ...change },
  });
  switch (edit.type) {
    case "set_text_color":
      return { preset: { ...preset, textColor: edit.color.toLowerCase() }, setup };
    case "reset_offsets":
      return withSetup({ offsetXPercent: 0, offsetYPercent: 0 });
    case "nudge_horizontal":
      return withSetup({ offsetXPercent: within(OFFSET, setup.offsetXPercent + edit.delta) });
    case "nudge_vertical":
      return withSetup({ offsetYPercent: within(OFFSET, setup.offsetYPercent + edit.delta) });
    case "set_vertical_offset": {
      const offsetYPercent = Math.round(edit.value / OFFSET.step) * OFFSET.step;
      return withSetup({ offsetYPercent: within(OFFSET, offsetYPercent) });
    }
    case "auto_font_size":
    case "change_font_size": {
      const sizes = findFontSizes();
      if (!sizes) return null;
      const isAutomatic = setup.fontSizeMode === "auto";
      // The first manual size starts from the automatic one, so that the caption doesn't jump.
      if (edit.type === "change_font_size") {
        const from = isAutomatic ? sizes.shownPx : preset.fontSizePx;
        return withFontSize({ preset, setup }, within(FONT_SIZE, from + edit.delta), "manual");
      }
      return isAutomatic
        ? withFontSize({ preset, setup }, sizes.shownPx, "manual")
        : withFontSize({ preset, setup }, sizes.automaticPx, "auto");
    }
  }
}

function withFontSize(
  { preset, setup }: ProjectionSettings,
  fontSizePx: number,
  fontSizeMode: ProjectionSettings["setup"]["fontSizeMode"],
): ProjectionSettings {
  return { preset: { ...preset, fontSizePx }, setup: { ...setup, fontSizeMode } };
}

function within({ min, max }: { readonly min: number; readonly max: number }, value: number): number {
  return Math.min(max, Math.max(min, value));
}
