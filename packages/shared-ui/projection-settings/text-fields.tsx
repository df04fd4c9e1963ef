/*
 * Edits the font, size, weight, shadow and number of lines of the captions. Values go through
 * `edit` to the edited outputs and come back as props. The two number fields share a rule: a
 * number within the limits is saved while it is typed, and one outside them is corrected only when
 * the field is left. Changing the size by hand turns off automatic sizing, which `onAutoFit` is
 * there to request.
 */
import {
  PROJECTION_SETUP_LIMITS,
  PROJECTION_SETUP_OPTIONS,
  type ProjectionSettings,
  SAFE_MODE_MAX_LINES,
} from "@lanternquill/projection-core/settings/output-setup";
import { useAnnouncedChange } from "../announcements/use-announcement";
import { buildFontFamilies, buildFontWeights, type ProjectionSetupCopy } from "./editor-choices";
import { clampBetween, clampMaxLines, typedNumber } from "./editor-numbers";
import { ProjectionSettingsSelectField, ProjectionSettingsTextField } from "./setting-fields";
import { type EditSettings, withManualFontSize } from "./settings-edits";
import { ProjectionSettingsStepperButton } from "./stepper-button";

type TextFieldsProps = {
  readonly copy: ProjectionSetupCopy;
  readonly settings: ProjectionSettings;
  readonly edit: EditSettings;
  /** px. The size that the output shows, even if it is calculated automatically. */
  readonly shownFontSize: number;
  readonly onAutoFit: () => void;
};

/** Fields for the text of the captions. */
export function TextFields({
  copy,
  settings: { preset, setup },
  edit,
  shownFontSize,
  onAutoFit,
}: TextFieldsProps) {
  const { labels, options, help } = copy;
  const sizes = PROJECTION_SETUP_LIMITS.fontSizePx;
  // Gives the edited outputs the same size and makes it manual. The steppers start from the shown
  // size, so one step up from a shown 60 sets them all to 61, even those that had another size.
  const setFontSize = (size: number) => edit.each(withManualFontSize(clampBetween(size, sizes)));
  // In safe mode the lines field is disabled and shows the fixed number, whatever
  // `preset.maxLines` holds.
  const isSafe = setup.bestModeEnabled;
  // The stepper buttons change the size while its field has no focus.
  useAnnouncedChange(`${shownFontSize} px`);
  return (
    <>
      <ProjectionSettingsSelectField
        label={labels.fontFamily}
        value={preset.fontFamily}
        options={buildFontFamilies(copy, preset.fontFamily)}
        onChange={(fontFamily) => edit.preset({ fontFamily })}
      />
      <ProjectionSettingsTextField
        label={labels.textSize}
        name={labels.textSizePx}
        value={String(shownFontSize)}
        isNumber
        before={
          <ProjectionSettingsStepperButton
            label={`${labels.textSize} -`}
            onStep={() => setFontSize(shownFontSize - 1)}
          >
            -
          </ProjectionSettingsStepperButton>
        }
        onType={(text) => {
          const size = typedNumber(text);
          // Numbers outside the limits wait, since they may be unfinished. If the minimum were 20,
          // typing 72 would pass through 7, which is skipped, and then save 72. Clamping at once
          // would turn the 7 into 20 on the output.
          if (size !== undefined && size === clampBetween(size, sizes)) setFontSize(size);
        }}
        onLeave={(text) => {
          const size = typedNumber(text);
          // Handles just the numbers that typing skipped; the others are already saved. An empty
          // text or a word changes nothing, and the field shows the current size again.
          if (size !== undefined && size !== clampBetween(size, sizes)) setFontSize(size);
        }}
      >
        px
        <ProjectionSettingsStepperButton
          label={`${labels.textSize} +`}
          onStep={() => setFontSize(shownFontSize + 1)}
        >
          +
        </ProjectionSettingsStepperButton>
        <button
          type="button"
          className="button"
          aria-pressed={setup.fontSizeMode === "auto"}
          onClick={onAutoFit}
        >
          {copy.actions.auto}
        </button>
      </ProjectionSettingsTextField>
      <ProjectionSettingsSelectField
        label={labels.weight}
        value={String(preset.fontWeight)}
        options={buildFontWeights(copy)}
        onChange={(chosen) => {
          // The select field returns text, so the matching option is looked up to get the weight
          // back in its own type.
          const fontWeight = PROJECTION_SETUP_OPTIONS.fontWeights.find((weight) => String(weight) === chosen);
          if (fontWeight) edit.preset({ fontWeight });
        }}
      />
      <ProjectionSettingsSelectField
        label={labels.shadow}
        value={setup.shadowMode}
        options={PROJECTION_SETUP_OPTIONS.shadowModes.map((value) => ({ value, label: options[value] }))}
        onChange={(chosen) => {
          const shadowMode = PROJECTION_SETUP_OPTIONS.shadowModes.find((mode) => mode === chosen);
          if (!shadowMode) return;
          // Both parts change in one edit, so that the preset's `shadow` flag always agrees with
          // the chosen mode: false for "off", true for the others.
          edit.each((own) => ({
            preset: { ...own.preset, shadow: shadowMode !== "off" },
            setup: { ...own.setup, shadowMode },
          }));
        }}
      />
      <ProjectionSettingsTextField
        label={labels.maxLines}
        help={isSafe ? help.safeModeFixesTwoLines : help.longTextAllowsLines}
        value={String(isSafe ? SAFE_MODE_MAX_LINES : preset.maxLines)}
        isNumber
        isDisabled={isSafe}
        onType={(text) => {
          const maxLines = typedNumber(text);
          // `clampMaxLines` also rounds, so a fraction such as 2.5 doesn't equal its result and
          // isn't saved while typing.
          if (maxLines !== undefined && maxLines === clampMaxLines(maxLines)) edit.preset({ maxLines });
        }}
        onLeave={(text) => {
          const maxLines = typedNumber(text);
          if (maxLines !== undefined && maxLines !== clampMaxLines(maxLines)) {
            // Rounds before limiting: 2.5 becomes 3, if the limits allow it.
            edit.preset({ maxLines: clampMaxLines(maxLines) });
          }
        }}
      />
    </>
  );
}
