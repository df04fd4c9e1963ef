import {
  PROJECTION_FONT_FAMILY_OPTIONS,
  PROJECTION_OUTPUT_PROFILE_OPTIONS,
  PROJECTION_SETUP_OPTIONS,
} from "@lanternquill/projection-core/settings/output-setup";
import type { ProjectionPreset } from "@lanternquill/projection-core/settings/preset-schema";
import type { DozCopy } from "../operator-console/copy/doz-copy";

export type ProjectionSetupCopy = DozCopy["projectionV1"]["projectionSetup"];

export type EditedScreen = {
  readonly outputId: string;
  readonly label: string;
  /** "A" */
  readonly letter: string;
  readonly language: string;
};

export type Choice<Value extends string = string> = { readonly value: Value; readonly label: string };

export type ScreenProfile = Choice<ProjectionPreset["outputProfile"]> & { readonly summary: string };

/** The font of a preset that nobody has changed. It looks like the first choice, and stands in its place. */
const SYSTEM_FONT = "system-ui";

export function buildScreenProfiles({ screenProfiles }: ProjectionSetupCopy): readonly ScreenProfile[] {
  return PROJECTION_OUTPUT_PROFILE_OPTIONS.map(({ id, value }) => ({ value, ...screenProfiles[id] }));
}

/** A font that a preset brought along from elsewhere stays among the choices, under its own name. */
export function buildFontFamilies(copy: ProjectionSetupCopy, currentFontFamily: string): readonly Choice[] {
  const families = PROJECTION_FONT_FAMILY_OPTIONS.map(({ id, value }, index) => ({
    value: index === 0 && currentFontFamily === SYSTEM_FONT ? SYSTEM_FONT : value,
    label: copy.fontFamilies[id],
  }));
  const isListed = !currentFontFamily || families.some(({ value }) => value === currentFontFamily);
  return isListed ? families : [...families, { value: currentFontFamily, label: currentFontFamily }];
}

export function buildFontWeights({ fontWeights }: ProjectionSetupCopy): readonly Choice[] {
  const labels = {
    400: fontWeights.regular,
    500: fontWeights.medium,
    600: fontWeights.semibold,
    700: fontWeights.bold,
  };
  return PROJECTION_SETUP_OPTIONS.fontWeights.map((weight) => ({
    value: String(weight),
    label: labels[weight],
  }));
}

/** Numbers to choose from. A stored number that is not among them comes first, so that it shows as it is. */
export function numberChoices(options: readonly number[], current: number, unit = ""): readonly Choice[] {
  const numbers = options.includes(current) ? options : [current, ...options];
  return numbers.map((number) => ({ value: String(number), label: `${number}${unit}` }));
}
