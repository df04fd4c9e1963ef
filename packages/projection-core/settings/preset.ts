import { type ProjectionPreset, ProjectionPresetSchema } from "./preset-schema";
import { PROJECTION_SETUP_LIMITS } from "./setup-limits";
import { PROJECTION_SETUP_OPTIONS } from "./setup-options";

export const DEFAULT_PROJECTION_PRESET: ProjectionPreset = {
  id: "projection-default",
  name: "Default Projection",
  outputProfile: "16:9",
  language: "en",
  fontFamily: "system-ui",
  fontSizePx: 58,
  fontWeight: 600,
  lineHeight: 1.18,
  textColor: "#ffffff",
  backgroundColor: "#000000",
  blackoutColor: "#000000",
  shadow: true,
  outline: false,
  verticalAnchor: "middle",
  horizontalAlign: "center",
  safeAreaPercent: 8,
  maxWidthPercent: 86,
  maxLines: 2,
  showCharacterNames: true,
  stageDirectionMode: "hide",
};

export const PROJECTION_PRESET_PERSISTENCE_RECORD_KIND = "lanternquill.projection_preset_persistence_record";
export const PROJECTION_PRESET_PERSISTENCE_SCHEMA_VERSION = 1;

export type ProjectionPresetNormalization = {
  readonly preset: ProjectionPreset;
  /** A message for each invalid value that was replaced. Missing values are not reported. */
  readonly issues: readonly string[];
};

type FieldsOf<Value> = {
  [Field in keyof ProjectionPreset]: ProjectionPreset[Field] extends Value ? Field : never;
}[keyof ProjectionPreset];
type ChoiceField = "outputProfile" | "verticalAnchor" | "horizontalAlign" | "stageDirectionMode";
type RangeField = Exclude<keyof typeof PROJECTION_SETUP_LIMITS, "offsetPercent">;
type ColorField = "textColor" | "backgroundColor" | "blackoutColor";

/** Creates a complete preset from an unknown value. */
export function normalizeProjectionPreset(input: unknown): ProjectionPresetNormalization {
  const fields: Readonly<Record<string, unknown>> =
    typeof input === "object" && input !== null ? { ...input } : {};
  const defaults = DEFAULT_PROJECTION_PRESET;
  const issues: string[] = [];

  const readString = (field: FieldsOf<string>): string => {
    const value = fields[field];
    return (typeof value === "string" && value.trim()) || defaults[field];
  };
  const readNumber = (field: FieldsOf<number>): number => {
    const value = fields[field];
    return typeof value === "number" && Number.isFinite(value) ? value : defaults[field];
  };
  const readBoolean = (field: FieldsOf<boolean>): boolean => {
    const value = fields[field];
    return typeof value === "boolean" ? value : defaults[field];
  };
  const pickSupported = <Value extends string | number>(
    field: ChoiceField | "fontWeight",
    value: string | number,
    supported: readonly Value[],
    fallback: Value,
  ): Value => {
    const match = supported.find((candidate) => candidate === value);
    if (match === undefined) issues.push(`${field} is unsupported.`);
    return match ?? fallback;
  };
  const readChoice = <Field extends ChoiceField>(
    field: Field,
    supported: readonly ProjectionPreset[Field][],
  ): ProjectionPreset[Field] => pickSupported(field, readString(field), supported, defaults[field]);
  const clampNumber = (field: RangeField): number => {
    const { min, max } = PROJECTION_SETUP_LIMITS[field];
    const value = readNumber(field);
    if (value < min || value > max) issues.push(`${field} must be between ${min} and ${max}.`);
    return Math.min(max, Math.max(min, value));
  };
  const normalizeColor = (field: ColorField): string => {
    const color = readString(field);
    if (ProjectionPresetSchema.shape[field].safeParse(color).success) return color.toLowerCase();
    issues.push(`${field} must be a 6-digit hex color.`);
    return defaults[field];
  };

  // Read first, because issues about choices must come before those about ranges and colours.
  const options = PROJECTION_SETUP_OPTIONS;
  const outputProfile = readChoice("outputProfile", options.outputProfiles);
  const verticalAnchor = readChoice("verticalAnchor", options.verticalAnchors);
  const horizontalAlign = readChoice("horizontalAlign", options.horizontalAlignments);
  const stageDirectionMode = readChoice("stageDirectionMode", options.stageDirectionModes);
  const fontWeight = pickSupported(
    "fontWeight",
    readNumber("fontWeight"),
    options.fontWeights,
    defaults.fontWeight,
  );

  const preset: ProjectionPreset = {
    id: readString("id"),
    name: readString("name"),
    outputProfile,
    language: readString("language"),
    fontFamily: readString("fontFamily"),
    fontSizePx: clampNumber("fontSizePx"),
    fontWeight,
    lineHeight: clampNumber("lineHeight"),
    textColor: normalizeColor("textColor"),
    backgroundColor: normalizeColor("backgroundColor"),
    blackoutColor: normalizeColor("blackoutColor"),
    shadow: readBoolean("shadow"),
    outline: readBoolean("outline"),
    verticalAnchor,
    horizontalAlign,
    safeAreaPercent: clampNumber("safeAreaPercent"),
    maxWidthPercent: clampNumber("maxWidthPercent"),
    maxLines: Math.round(clampNumber("maxLines")),
    showCharacterNames: readBoolean("showCharacterNames"),
    stageDirectionMode,
  };
  return { preset, issues };
}
