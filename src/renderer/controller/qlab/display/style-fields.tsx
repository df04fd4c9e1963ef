/*
 * Shows the edited language's style and turns each input into a new draft for the parent. No draft
 * is kept here, so a field shows its new value only once the parent passes the changed draft back.
 * Choosing a language changes only which style is edited. The canvas size is the exception among
 * the fields, as it changes for all languages at once.
 */
import { QLAB_FONT_FAMILIES } from "@lanternquill/runtime-client/qlab/display-style";
import { getDozCopy } from "@lanternquill/shared-ui/operator-console/copy/doz-copy";
import { formatLanguageLabel } from "@lanternquill/shared-ui/projection-settings/language-label";
import type { ReactNode } from "react";
import { qlabDisplaySettingsCopy, qlabPageCopy } from "../../../../common/texts/qlab-page-copy";
import { NumberField } from "../placement/number-field";
import { type DisplayDraft, editStyle, resetPosition, styleOf } from "./display-draft";
import { type AlignedStyle, TEXT_ALIGNMENTS } from "./display-settings";

/**
 * The style's numeric fields, which share one kind of input. Each needs an entry in `LIMITS`.
 */
type StyleNumber = "fontSize" | "horizontalPercent" | "verticalPercent" | "canvasWidth" | "canvasHeight";

const PERCENT = { min: 0, max: 100, unit: "%" };
/**
 * Applies to width and height separately; nothing here ties the two to a fixed ratio.
 */
const CANVAS_SIDE = { min: 320, max: 16_384, unit: "px" };
const LIMITS = {
  fontSize: { min: 1, max: 1000, unit: "px" },
  horizontalPercent: PERCENT,
  verticalPercent: PERCENT,
  canvasWidth: CANVAS_SIDE,
  canvasHeight: CANVAS_SIDE,
};

type StyleFieldsProps = {
  readonly locale: string;
  readonly draft: DisplayDraft;
  /**
   * Gets the whole draft, not just the change, and has to store it for the fields to follow.
   */
  readonly onChange: (draft: DisplayDraft) => void;
};

/** Fields for the style of the language that is being edited. */
export function StyleFields({ locale, draft, onChange }: StyleFieldsProps) {
  const { labels, position } = getDozCopy(locale).projectionV1.projectionSetup;
  const copy = qlabDisplaySettingsCopy(locale);
  // Falls back to the default for the language's position if the draft has no style for it.
  const style = styleOf(draft, draft.edited);
  // Starts from the draft of the current render. Two calls before the next render would therefore
  // not add up: the second would replace the first.
  const edit = (change: Partial<AlignedStyle>) => onChange(editStyle(draft, change));
  // A plain function that returns elements, not a component, so React sees the fields as direct
  // parts of this form.
  const numberField = (label: string, field: StyleNumber) => {
    // The unit is only shown beside the input, while the minimum and maximum are passed on to it
    // as props.
    const { unit, ...limits } = LIMITS[field];
    return (
      <Field label={label}>
        <span className="qlab-row">
          <NumberField
            // Discards half-typed numbers when another language is chosen.
            key={draft.edited}
            label={label}
            value={style[field]}
            {...limits}
            onChange={(value) => edit({ [field]: value })}
          />
          {unit}
        </span>
      </Field>
    );
  };
  return (
    <div className="qlab-display__fields">
      <Field label={qlabPageCopy(locale).language}>
        <select
          value={draft.edited}
          onChange={({ currentTarget }) => onChange({ ...draft, edited: currentTarget.value })}
        >
          {draft.languages.map((language) => (
            <option key={language} value={language}>
              {formatLanguageLabel(language, locale)}
            </option>
          ))}
        </select>
      </Field>
      <Field label={labels.fontFamily}>
        <select
          value={style.fontFamily}
          onChange={({ currentTarget }) => {
            // The select returns a plain string. Looking it up yields a family from the list, and
            // a value that isn't there changes nothing.
            const chosen = QLAB_FONT_FAMILIES.find(({ family }) => family === currentTarget.value);
            if (chosen) edit({ fontFamily: chosen.family });
          }}
        >
          {QLAB_FONT_FAMILIES.map(({ family }) => (
            <option key={family}>{family}</option>
          ))}
        </select>
      </Field>
      {numberField(labels.textSize, "fontSize")}
      <Field label={labels.textColor}>
        <input
          type="color"
          value={style.textColor}
          onChange={({ currentTarget }) => edit({ textColor: currentTarget.value })}
        />
      </Field>
      {numberField(labels.horizontal, "horizontalPercent")}
      {numberField(labels.vertical, "verticalPercent")}
      <Field label={copy.alignment}>
        <select
          value={style.textAlignment}
          onChange={({ currentTarget }) => {
            // The search narrows the string to one of the three alignments, so that no type
            // assertion is needed.
            const textAlignment = TEXT_ALIGNMENTS.find((alignment) => alignment === currentTarget.value);
            if (textAlignment) edit({ textAlignment });
          }}
        >
          {TEXT_ALIGNMENTS.map((alignment) => (
            <option key={alignment} value={alignment}>
              {position[alignment]}
            </option>
          ))}
        </select>
      </Field>
      <button type="button" className="button" onClick={() => onChange(resetPosition(draft))}>
        {copy.resetPosition}
      </button>
      {numberField(labels.width, "canvasWidth")}
      {numberField(labels.height, "canvasHeight")}
    </div>
  );
}

/**
 * Wrapping the control in its label ties the two together without an id, so a click on the text
 * reaches the control.
 */
function Field({ label, children }: { readonly label: string; readonly children: ReactNode }) {
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: its children are the control
    <label className="qlab-field">
      {label}
      {children}
    </label>
  );
}
