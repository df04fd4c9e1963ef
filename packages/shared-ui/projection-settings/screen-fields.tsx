/*
 * Lets the operator set how many screens there are, whether they are edited together, and the
 * language, shape and size of the screens. Count, mode, selection and languages go to callbacks of
 * the caller, while shape and size are settings of an output and go through `edit`. The fields
 * show the values of `settings`, so they follow once the caller passes new ones. The size fields
 * take the same props and can be changed only for the custom shape.
 */
import {
  applyProjectionOutputProfileDefaults,
  PROJECTION_SETUP_OPTIONS,
  type ProjectionSettings,
  resolveOutputCanvas,
} from "@lanternquill/projection-core/settings/output-setup";
import type { ProjectionSetup } from "@lanternquill/projection-core/settings/setup-schema";
import { fillText } from "@lanternquill/texts/fill-text";
import { CopySettings } from "./copy-settings";
import { buildScreenProfiles, type EditedScreen, type ProjectionSetupCopy } from "./editor-choices";
import { normalizeScreenDimension, typedNumber } from "./editor-numbers";
import { formatLanguageLabel } from "./language-label";
import {
  ProjectionSettingsChoiceGroup,
  ProjectionSettingsSelectField,
  ProjectionSettingsTextField,
} from "./setting-fields";
import type { EditSettings } from "./settings-edits";

/** Whether edits apply to all screens or only to the selected one. */
export type ScreenSettingMode = "unified" | "per-screen";

export type ScreenFieldsProps = {
  readonly copy: ProjectionSetupCopy;
  readonly locale: string;
  /**
   * The settings shown in the fields. An edit may also reach other outputs, whose settings can
   * differ from these.
   */
  readonly settings: ProjectionSettings;
  readonly edit: EditSettings;
  readonly screens: readonly EditedScreen[];
  /**
   * May name an output that isn't in `screens`; the part for copying settings is then left out.
   */
  readonly selectedOutputId: string;
  readonly screenCount: ProjectionSetup["screenCount"];
  /**
   * Decides here only whether the screen choice and the copying of settings are shown. Which
   * outputs an edit reaches is up to `edit`.
   */
  readonly mode: ScreenSettingMode;
  readonly languages: readonly string[];
  /** Whether the settings are the selected surface. */
  readonly isActive: boolean;
  readonly onScreenCountChange: (count: ProjectionSetup["screenCount"]) => void;
  readonly onCopySettings: (sourceOutputId: string) => void;
  readonly onModeChange: (mode: ScreenSettingMode) => void;
  readonly onSelectScreen: (outputId: string) => void;
  /**
   * Takes the output's id, because the language fields of all listed screens are shown in both
   * modes, whichever screen is selected.
   */
  readonly onLanguageChange: (outputId: string, language: string) => void;
};

/** Fields for the number of screens and the shape of each. */
export function ScreenFields(props: ScreenFieldsProps) {
  const { copy, locale, settings, edit, screens, mode } = props;
  const { labels, actions, help } = copy;
  const selected = screens.find(({ outputId }) => outputId === props.selectedOutputId);
  // Used twice: as the options of the shape field and to find the summary of the current shape for
  // its help text.
  const profiles = buildScreenProfiles(copy);
  const { outputProfile } = settings.preset;
  // Shared by the options and the summary below them, so that a language has the same name in
  // both.
  const languageLabel = (language: string) => formatLanguageLabel(language, locale);
  return (
    <>
      <ProjectionSettingsChoiceGroup
        label={labels.screens}
        help={help.eachScreenOpensWindow}
        value={props.screenCount}
        options={PROJECTION_SETUP_OPTIONS.screenCounts.map((count) => ({
          value: count,
          label: fillText(count === "1" ? labels.screenCountSingular : labels.screenCountPlural, { count }),
        }))}
        onChange={props.onScreenCountChange}
      />
      <ProjectionSettingsChoiceGroup
        label={labels.screenSettings}
        help={help.unifiedAppliesToAllScreens}
        value={mode}
        options={[
          { value: "unified", label: actions.unifiedSettings },
          { value: "per-screen", label: actions.perScreenSettings },
        ]}
        onChange={props.onModeChange}
      />
      <div className="setting-fields">
        {screens.map(({ outputId, label, language }) => (
          <ProjectionSettingsSelectField
            key={outputId}
            label={label}
            value={language}
            options={props.languages.map((value) => ({ value, label: languageLabel(value) }))}
            onChange={(chosen) => props.onLanguageChange(outputId, chosen)}
          />
        ))}
      </div>
      <p className="muted">
        {screens
          .map(({ label, language }) =>
            fillText(labels.screenLanguageSummary, { label, language: languageLabel(language) }),
          )
          .join(labels.summarySeparator)}
      </p>
      {mode === "per-screen" && (
        <ProjectionSettingsChoiceGroup
          label={labels.editScreen}
          help={help.onlyOneScreenEdited}
          value={props.selectedOutputId}
          options={screens.map(({ outputId, letter }) => ({ value: outputId, label: letter }))}
          onChange={props.onSelectScreen}
        />
      )}
      {mode === "per-screen" && selected && (
        <CopySettings
          // Resets an unfinished choice when another screen is selected, and when the operator leaves.
          key={`${selected.outputId} ${props.isActive}`}
          copy={copy}
          screens={screens}
          selected={selected}
          onCopy={props.onCopySettings}
        />
      )}
      <ProjectionSettingsChoiceGroup
        label={labels.screenShape}
        help={profiles.find(({ value }) => value === outputProfile)?.summary}
        value={outputProfile}
        options={profiles}
        onChange={(shape) => edit.each((own) => applyProjectionOutputProfileDefaults(own, shape))}
      />
      <ScreenSize {...props} />
    </>
  );
}

/** A smaller number may be unfinished. */
const MIN_FINISHED_SIDE_PX = 240;

/**
 * Fields for a custom screen size. It is applied when the field is left, because typing 1920 passes through three sizes
 * that would reshape the audience's window. A plausible size is also saved after a pause, so that a crash doesn't lose
 * it.
 */
function ScreenSize({ copy: { labels }, settings, edit }: ScreenFieldsProps) {
  // Taken from the resolved canvas, not from the stored custom size, which is an empty string
  // after `withBasicDefaults`.
  const { width, height } = resolveOutputCanvas(settings);
  // A size is only valid with both width and height.
  const size = { customScreenWidth: String(width), customScreenHeight: String(height) };
  // Both fields come from this one function; `side` is the key that is shown and replaced.
  const field = (label: string, side: keyof typeof size, fallback: string) => {
    // Writes both sides, with the other one as currently shown. At 1920 by 1080, typing 1280 as
    // the width stores "1280" and "1080". An empty text, a word or 0 stores the fallback, and
    // 12000 is cut to 9999.
    const write = (text: string) => edit.setup({ ...size, [side]: normalizeScreenDimension(text, fallback) });
    return (
      <ProjectionSettingsTextField
        label={label}
        value={size[side]}
        isNumber
        // The other shapes have a fixed size.
        isDisabled={settings.preset.outputProfile !== "custom"}
        onLeave={write}
        onRest={(text) => {
          // A text that isn't a number counts as 0 and is never saved on a pause. Pausing at 192
          // saves nothing, while 1920 is saved. Leaving the field has no such minimum, so 192 is
          // then stored as typed.
          if ((typedNumber(text) ?? 0) >= MIN_FINISHED_SIDE_PX) write(text);
        }}
      />
    );
  };
  // The fallbacks are fixed numbers, not the previous size: clearing the width of a 1280 by 720
  // screen and leaving gives 1920 by 720.
  return (
    <div className="setting-fields">
      {field(labels.width, "customScreenWidth", "1920")}
      {field(labels.height, "customScreenHeight", "1080")}
    </div>
  );
}
