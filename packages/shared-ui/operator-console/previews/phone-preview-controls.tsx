/*
 * Renders the toolbar controls for the phone previews: how many phones there are, whether they
 * stand upright, and the language of each. It keeps no state of its own. Every value comes from
 * the props and each choice goes back through a callback, so a control shows a new value once the
 * parent has passed it down.
 */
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
        // Used as the key and as the accessible name, so the number keeps the lists apart. Slot 1
        // gets the label followed by 2, while the callback receives the zero-based slot.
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
  /**
   * Undefined if `screenLangs` has no entry for the slot. The browser then selects the first
   * choice.
   */
  readonly value: string | undefined;
  readonly choices: readonly string[];
  readonly onChoose: (choice: string) => void;
};

function ChoiceList({ label, value, choices, onChoose }: ChoiceListProps) {
  // The options have no `value` attribute, so the browser reports their text, which is the choice
  // itself. Choices must be distinct because they are also the keys.
  return (
    <select aria-label={label} value={value} onChange={({ currentTarget }) => onChoose(currentTarget.value)}>
      {choices.map((choice) => (
        <option key={choice}>{choice}</option>
      ))}
    </select>
  );
}
