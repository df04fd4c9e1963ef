import { useRef } from "react";
import type { OperatorPreviewPanelActions, OperatorPreviewPanelModel } from "../console-records";
import { ToolbarDivider } from "./operator-preview-mode-toolbar";

type PhonePreviewControlsProps = Pick<
  OperatorPreviewPanelModel,
  "copy" | "screens" | "orientation" | "screenLangs" | "languages"
> &
  Pick<OperatorPreviewPanelActions, "setScreens" | "setOrientation" | "onScreenLanguageChange">;

/** Controls for the number of phones, their orientation and the language of each. */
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
  return (
    <>
      {/* biome-ignore lint/a11y/noLabelWithoutControl: the list is its control */}
      <label>
        {copy.screensLabel}
        <ChoiceList
          value={String(screens)}
          choices={["1", "2", "3"]}
          onChoose={(count) => setScreens(Number(count))}
        />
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
        const name = `${copy.previewLabel} ${slot + 1}`;
        return (
          <ChoiceList
            key={name}
            label={name}
            value={screenLangs[slot]}
            choices={languages}
            onChoose={(language) => onScreenLanguageChange(slot, language)}
          />
        );
      })}
    </>
  );
}

type ChoiceListProps = {
  /** Accessible name, if the list has no visible label. */
  readonly label?: string;
  readonly value: string | undefined;
  readonly choices: readonly string[];
  readonly onChoose: (choice: string) => void;
};

/**
 * A list that was opened with the mouse only keeps the focus while it is open, even if nothing was chosen. The next
 * arrow key or Space is then for the show.
 */
function ChoiceList({ label, value, choices, onChoose }: ChoiceListProps) {
  const isUsedByMouse = useRef(false);
  return (
    <select
      aria-label={label}
      value={value}
      onPointerDown={() => {
        isUsedByMouse.current = true;
      }}
      onBlur={() => {
        isUsedByMouse.current = false;
      }}
      onKeyDown={(event) => {
        const list = event.currentTarget;
        if (!isUsedByMouse.current || list.matches(":open")) return;
        // Tab moves on from here. Any other key would change the selection.
        if (event.key !== "Tab") event.preventDefault();
        list.blur();
      }}
      onChange={({ currentTarget: list }) => {
        if (isUsedByMouse.current) list.blur();
        onChoose(list.value);
      }}
    >
      {choices.map((choice) => (
        <option key={choice}>{choice}</option>
      ))}
    </select>
  );
}
