/*
 * Offers the screens as letter buttons in a fold-out and copies only after a second button
 * confirms the choice. The chosen source is kept here until the fold-out opens or closes, and the
 * copying itself is left to onCopy.
 */
import { fillText } from "@lanternquill/texts/fill-text";
import { useRef, useState } from "react";
import type { EditedScreen, ProjectionSetupCopy } from "./editor-choices";

type CopySettingsProps = {
  readonly copy: ProjectionSetupCopy;
  readonly screens: readonly EditedScreen[];
  /**
   * The screen that receives the settings. Its own letter is disabled as a source.
   */
  readonly selected: EditedScreen;
  readonly onCopy: (sourceOutputId: string) => void;
};

/** Copies the settings of another screen to the edited one. */
export function CopySettings({ copy: { actions }, screens, selected, onCopy }: CopySettingsProps) {
  // Null means that no source is chosen, which disables the confirming button and changes its
  // text.
  const [source, setSource] = useState<string | null>(null);
  const area = useRef<HTMLDetailsElement>(null);
  const { label } = selected;
  return (
    <details ref={area} className="setting-field" onToggle={() => setSource(null)}>
      <summary>{actions.copySettingsFrom}</summary>
      <div className="setting-field__choices">
        {screens.map((screen) => (
          <button
            key={screen.outputId}
            type="button"
            className="button"
            aria-pressed={screen.outputId === source}
            disabled={screen.outputId === selected.outputId}
            onClick={() => setSource(screen.outputId)}
          >
            {screen.letter}
          </button>
        ))}
        <button
          type="button"
          className="button"
          disabled={source === null}
          onClick={() => {
            if (source !== null) onCopy(source);
            // Closing hides the button that was just pressed, so the focus moves to the summary
            // first.
            area.current?.querySelector("summary")?.focus();
            // The browser owns the open state, so it is set on the element. This fires onToggle,
            // which also clears the source.
            if (area.current) area.current.open = false;
          }}
        >
          {fillText(source === null ? actions.selectSourceForScreen : actions.applyCopyToScreen, { label })}
        </button>
      </div>
    </details>
  );
}
