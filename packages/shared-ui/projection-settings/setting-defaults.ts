/*
 * Builds the two edits that reset settings to their defaults, one for the basic and one for the
 * advanced fields. Both spread the current preset and setup first, so fields they don't list keep
 * their values. The basic edit also resets the shape, on which some advanced defaults depend, so
 * for a full reset it has to run first.
 */
import { resolveProjectionOutputProfileOption } from "@lanternquill/projection-core/settings/output-setup";
import { DEFAULT_PROJECTION_PRESET } from "@lanternquill/projection-core/settings/preset";
import type { ProjectionPreset } from "@lanternquill/projection-core/settings/preset-schema";
import type { SettingsEdit } from "./settings-edits";

const { outputProfile, fontFamily, fontSizePx, fontWeight, shadow, horizontalAlign } =
  DEFAULT_PROJECTION_PRESET;
/**
 * Looked up for the default shape, which the same edit sets, so the lines and anchor fit the
 * shape.
 */
const { maxLines, verticalAnchor } = resolveProjectionOutputProfileOption(outputProfile).defaults;
const basicDefaults = {
  outputProfile,
  fontFamily,
  fontSizePx,
  fontWeight,
  shadow,
  horizontalAlign,
  maxLines,
  verticalAnchor,
};

/** Every other setting needs an advanced default. */
type WithoutAdvancedDefault = keyof typeof basicDefaults | "id" | "name" | "language" | "stageDirectionMode";

/** Resets the shape, text and position to those of a new preset. Keeps the languages. */
export const withBasicDefaults: SettingsEdit = ({ preset, setup }) => ({
  preset: { ...preset, ...basicDefaults },
  setup: {
    ...setup,
    bestModeEnabled: true,
    customScreenWidth: "",
    customScreenHeight: "",
    fontSizeMode: "auto",
    offsetXPercent: 0,
    offsetYPercent: 0,
    shadowMode: "soft",
  },
});

/** Resets the colours, spacing and contents to the defaults for the screen's shape. */
export const withAdvancedDefaults: SettingsEdit = ({ preset, setup }) => {
  const { backgroundColor, lineHeight, textColor } = DEFAULT_PROJECTION_PRESET;
  // Looked up for the output's own shape, so two outputs of different shapes can get different
  // widths and margins from one reset.
  const { maxWidthPercent, safeAreaPercent } = resolveProjectionOutputProfileOption(
    preset.outputProfile,
  ).defaults;
  // The type makes the compiler report a required preset field that is in neither group, so a new
  // field can't be forgotten in the resets.
  const advancedDefaults: Omit<ProjectionPreset, WithoutAdvancedDefault> = {
    backgroundColor,
    lineHeight,
    textColor,
    maxWidthPercent,
    safeAreaPercent,
    blackoutColor: backgroundColor,
    outline: false,
    showCharacterNames: false,
  };
  return {
    preset: { ...preset, ...advancedDefaults },
    setup: { ...setup, emptyCueMode: "blank", outlineMode: "off" },
  };
};
