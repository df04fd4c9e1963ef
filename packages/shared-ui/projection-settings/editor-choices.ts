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
  /** For example "A". */
  readonly letter: string;
  readonly language: string;
};

export type Choice<Value extends string = string> = { readonly value: Value; readonly label: string };

export type ScreenProfile = Choice<ProjectionPreset["outputProfile"]> & { readonly summary: string };

/** Font of a new preset. It looks like the first choice, so it takes that one's place in the list. */
const SYSTEM_FONT = "system-ui";

export function buildScreenProfiles({ screenProfiles }: ProjectionSetupCopy): readonly ScreenProfile[] {
  return PROJECTION_OUTPUT_PROFILE_OPTIONS.map(({ id, value }) => ({ value, ...screenProfiles[id] }));
}

/** Returns the fonts to choose from. Includes the current one, even if an imported preset brought it. */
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

/** Returns the numbers to choose from. If the current one isn't among them, it comes first. */
export function numberChoices(options: readonly number[], current: number, unit = ""): readonly Choice[] {
  const numbers = options.includes(current) ? options : [current, ...options];
  return numbers.map((number) => ({ value: String(number), label: `${number}${unit}` }));
}
