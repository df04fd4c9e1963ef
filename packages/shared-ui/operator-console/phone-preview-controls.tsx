/*
 * Renders the settings of the phone previews as controlled fields. Each field shows a value from
 * the props and reports a choice through its handler, so a choice lasts only if new props confirm
 * it. The number of screens also decides how many language lists appear.
 */
import type { ChangeEvent } from "react";
import type { OperatorPreviewPanelActions, OperatorPreviewPanelModel } from "./console-records";
import { ToolbarDivider } from "./operator-preview-mode-toolbar";

type PhonePreviewControlsProps = Pick<
  OperatorPreviewPanelModel,
  "copy" | "screens" | "orientation" | "screenLangs" | "languages"
> &
  Pick<OperatorPreviewPanelActions, "setScreens" | "setOrientation" | "onScreenLanguageChange">;

/** How many phones are shown, how they are held, and the language of each. */
export function PhonePreviewControls({
  copy,
  screens,
  orientation,
  screenLangs,
  languages,
  setScreens,
  setOrientation,
  onScreenLanguageChange,
}: PhonePreviewControlsProps) {
  // The options have no `value` attribute, so their text counts as the value: choosing the third
  // gives "3", which `Number` converts for `setScreens`.
  return (
    <>
      <label>
        {copy.screensLabel}
        <select value={screens} onChange={(event) => setScreens(Number(chosenValue(event)))}>
          {[1, 2, 3].map((count) => (
            <option key={count}>{count}</option>
          ))}
        </select>
      </label>
      <ToolbarDivider />
      <label>
        {copy.rotateLabel}
        <input
          type="checkbox"
          checked={orientation === "vertical"}
          onChange={(event) => setOrientation(event.currentTarget.checked ? "vertical" : "horizontal")}
        />
      </label>
      <ToolbarDivider />
      {Array.from({ length: screens }, (_, slot) => {
        // Slots count from 0 and labels from 1: with two screens, slot 1 has the label that ends
        // in 2, but its handler still gets 1.
        const name = `${copy.previewLabel} ${slot + 1}`;
        return (
          <select
            key={name}
            aria-label={name}
            value={screenLangs[slot]}
            onChange={(event) => onScreenLanguageChange(slot, chosenValue(event))}
          >
            {languages.map((language) => (
              <option key={language}>{language}</option>
            ))}
          </select>
        );
      })}
    </>
  );
}

/** After a choice by mouse the list lets the keys go: the next arrow key is for the show. */
function chosenValue({ currentTarget: list }: ChangeEvent<HTMLSelectElement>): string {
  // A list that is used with the keyboard matches `:focus-visible` and keeps the focus, so the
  // next arrow key still changes it.
  if (!list.matches(":focus-visible")) list.blur();
  return list.value;
}
