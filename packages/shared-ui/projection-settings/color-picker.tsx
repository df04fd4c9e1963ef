/*
 * Lets the operator pick a colour from a palette of fixed options or with the system's colour
 * chooser. The current colour belongs to the owner, and only whether the palette is open is kept
 * here. Both ways of picking go through choose, which normalizes the colour before reporting it.
 * The palette closes after a pick from the options, on a dismissal, or when the focus moves to
 * another element of the page.
 */
import { fillText } from "@lanternquill/texts/fill-text";
import { useRef, useState } from "react";
import { FloatingPanel } from "../operator-console/floating-panel";
import { useDismissal } from "../operator-console/use-dismissal";
import type { ProjectionSetupCopy } from "./editor-choices";
import { normalizeProjectionSettingsColor } from "./editor-numbers";

type ProjectionSettingsColorPickerProps = {
  readonly copy: ProjectionSetupCopy;
  readonly label: string;
  readonly value: string;
  readonly options: readonly string[];
  readonly onChange: (color: string) => void;
};

export function ProjectionSettingsColorPicker({
  copy,
  label,
  value,
  options,
  onChange,
}: ProjectionSettingsColorPickerProps) {
  const [isOpen, setIsOpen] = useState(false);
  const area = useRef<HTMLFieldSetElement>(null);
  const trigger = useRef<HTMLButtonElement>(null);
  // The area includes the trigger, so a press on it doesn't count as outside. Otherwise the press
  // would close the palette, and the click that follows would open it again.
  useDismissal(isOpen, area, () => setIsOpen(false));

  // A value that can't be normalized is shown as the first option, or as white if there are no
  // options. The owner's value stays unchanged. An option appears pressed only if its string is
  // exactly equal to this one.
  const shown = normalizeProjectionSettingsColor(value) ?? options[0] ?? "#ffffff";
  // Returns whether the colour was valid, and reports only valid ones. The custom input ignores
  // the result, so the palette stays open while the operator tries out colours.
  const choose = (chosen: string) => {
    const color = normalizeProjectionSettingsColor(chosen);
    if (color) onChange(color);
    return color !== null;
  };
  return (
    <fieldset
      ref={area}
      className="setting-field"
      onBlur={({ relatedTarget }) => {
        // The system's colour chooser takes the focus out of the page, which must not close the palette.
        if (relatedTarget && !area.current?.contains(relatedTarget)) setIsOpen(false);
      }}
    >
      <legend>{label}</legend>
      <button
        ref={trigger}
        type="button"
        className="button color-swatch"
        aria-label={`${label} ${shown}`}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
      >
        <Swatch color={shown} />
        <bdi>{shown}</bdi>
      </button>
      {isOpen && (
        <FloatingPanel
          anchor={trigger}
          className="color-palette"
          role="dialog"
          aria-label={`${label} palette`}
        >
          {options.map((option) => (
            <button
              key={option}
              type="button"
              className="button color-swatch"
              aria-label={`${label} ${option}`}
              aria-pressed={option === shown}
              onClick={() => {
                // An option that can't be normalized changes nothing and leaves the palette open.
                if (!choose(option)) return;
                // Closing the palette removes the focused element, so move the focus first.
                trigger.current?.focus();
                setIsOpen(false);
              }}
            >
              <Swatch color={option} />
            </button>
          ))}
          <label>
            {copy.labels.custom}
            <input
              type="color"
              value={shown}
              aria-label={fillText(copy.labels.customColorAriaLabel, { label })}
              onChange={({ currentTarget }) => choose(currentTarget.value)}
            />
          </label>
        </FloatingPanel>
      )}
    </fieldset>
  );
}

/** The page's security policy blocks inline styles, so the colour is an SVG attribute. */
function Swatch({ color }: { readonly color: string }) {
  // The rectangle fills the whole view box, so the size is left to the class. Screen readers skip
  // the drawing because the button's label already names the colour.
  return (
    <svg className="color-swatch__color" viewBox="0 0 1 1" aria-hidden="true">
      <rect width="1" height="1" fill={color} />
    </svg>
  );
}
