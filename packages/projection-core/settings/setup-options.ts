import { PROJECTION_OUTPUT_PROFILE_OPTIONS } from "./output-profile";
import { type ProjectionPreset, ProjectionPresetSchema } from "./preset-schema";
import { ProjectionSetupSchema } from "./setup-schema";

const preset = ProjectionPresetSchema.shape;
const setup = ProjectionSetupSchema.shape;

/** Options of the settings editor, in display order. */
export const PROJECTION_SETUP_OPTIONS = {
  outputProfiles: PROJECTION_OUTPUT_PROFILE_OPTIONS.map(({ value }) => value),
  verticalAnchors: preset.verticalAnchor.options,
  horizontalAlignments: preset.horizontalAlign.options,
  fontWeights: [400, 500, 600, 700] satisfies ProjectionPreset["fontWeight"][],
  lineHeights: Array.from({ length: 9 }, (_, i) => (10 + i) / 10),
  safeAreas: Array.from({ length: 31 }, (_, i) => i),
  maxWidths: Array.from({ length: 61 }, (_, i) => 40 + i),
  shadowModes: setup.shadowMode.options,
  outlineModes: setup.outlineMode.options,
  emptyCueModes: setup.emptyCueMode.options,
  characterNameModes: ["show", "hide"],
  stageDirectionModes: preset.stageDirectionMode.options,
  screenCounts: setup.screenCount.options,
  textColors: ["#ffffff", "#f8e9a1", "#bde7ff", "#d8ffd8"],
  backgroundColors: ["#000000", "#0b0b0b", "#151515", "#111827"],
  blackoutColors: ["#000000", "#080808", "#111111"],
} as const;

/** Highest number of lines in safe mode, which keeps captions readable. */
export const SAFE_MODE_MAX_LINES = 2;

export const PROJECTION_FONT_FAMILY_OPTIONS = [
  { id: "systemSans", value: "Arial, Helvetica, sans-serif" },
  { id: "systemSerif", value: "Georgia, Times New Roman, serif" },
  { id: "systemMono", value: "Consolas, Monaco, monospace" },
  { id: "cjkFallback", value: "Noto Sans CJK, Arial, sans-serif" },
] as const;
