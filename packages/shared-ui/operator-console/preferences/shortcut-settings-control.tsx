/*
 * Lets the operator rebind the projection shortcuts in a panel that opens from a keyboard button.
 * A click on an action's key button marks that action as recording, and the next key press on the
 * same button is checked against the supported keys and the other actions' keys. An accepted key
 * goes into local state and to the save callback, while a refused one leaves the bindings alone
 * and sets the message below the list. Closing the panel ends a recording and clears the message,
 * so the panel opens in a neutral state.
 */
import {
  DEFAULT_PROJECTION_OPERATOR_SHORTCUT_BINDINGS,
  normalizeProjectionOperatorShortcutBindings,
  normalizeProjectionOperatorShortcutCode,
  type ProjectionOperatorShortcutAction,
  type ProjectionOperatorShortcutBindings,
  SHORTCUT_ACTIONS,
} from "@lanternquill/projection-core/operator/shortcuts";
import { type KeyboardEvent, useEffect, useEffectEvent, useRef, useState } from "react";
import { announce } from "../../announcements/announce";
import { operatorAuxiliaryCopy } from "../copy/auxiliary-copy";
import { useDozLocale } from "../copy/copy-provider";
import { FloatingPanel } from "../floating-panel";
import { SHORTCUT_IGNORE } from "../pointer-focus";
import { useDismissal } from "../use-dismissal";
import { shortcutCodeLabel } from "./shortcut-code-label";
import { useKeyboardLayout } from "./use-keyboard-layout";

/**
 * Names the copy text for each action. The "satisfies" check makes an action without a label a
 * type error, and "as const" keeps the literal names from which ShortcutSettingsCopy builds its
 * keys.
 */
const ACTION_LABELS = {
  previous: "previousCue",
  next: "nextCue",
  blackout: "blackout",
} as const satisfies Record<ProjectionOperatorShortcutAction, string>;

export type ShortcutSettingsCopy = {
  readonly [Key in
    | (typeof ACTION_LABELS)[ProjectionOperatorShortcutAction]
    | "shortcutSettings"
    | "shortcutSettingsHint"
    | "shortcutLiveLocked"
    | "shortcutPressKey"
    | "shortcutRestoreDefaults"
    | "shortcutDone"
    | "shortcutUnsupported"
    | "shortcutConflict"
    | "shortcutSaveFailed"]: string;
};

export type ShortcutSettingsControlProps = {
  /** Whether the console is the selected surface. */
  readonly active: boolean;
  readonly copy: ShortcutSettingsCopy;
  /** The shortcuts can't be changed during a live show. */
  readonly locked: boolean;
  /** Initial bindings. Later changes of this prop are ignored, because only this control changes them. */
  readonly shortcutBindings: ProjectionOperatorShortcutBindings;
  /** Returns true if the bindings were saved for the next start. */
  readonly onSaveShortcutBindings: (bindings: ProjectionOperatorShortcutBindings) => boolean;
};

export function ShortcutSettingsControl({
  active,
  copy,
  locked,
  shortcutBindings,
  onSaveShortcutBindings,
}: ShortcutSettingsControlProps) {
  const keyNames = operatorAuxiliaryCopy(useDozLocale().locale);
  const area = useRef<HTMLDivElement>(null);
  const trigger = useRef<HTMLButtonElement>(null);
  const [isOpen, setIsOpen] = useState(false);
  // Empty until the browser has answered, and it stays empty where the browser has no keyboard
  // API. The key labels are therefore rendered again once the layout arrives.
  const layout = useKeyboardLayout(isOpen);
  // The one action that waits for a key, or null. Because it holds a single value, starting one
  // recording ends another.
  const [recording, setRecording] = useState<ProjectionOperatorShortcutAction | null>(null);
  const [bindings, setBindings] = useState(shortcutBindings);
  const [message, setMessage] = useState("");

  const reset = () => {
    setRecording(null);
    setMessage("");
  };
  const close = () => {
    // The shortcuts don't work while the trigger has the focus.
    trigger.current?.blur();
    setIsOpen(false);
    reset();
  };
  useDismissal(isOpen, area, close);

  // The function close is new on each render. Wrapped as an effect event, it can be called from
  // the effect without being a dependency, so the effect runs only when "active" changes.
  const closeWithConsole = useEffectEvent(close);
  useEffect(() => {
    if (!active) closeWithConsole();
  }, [active]);
  // A show that goes live during a recording ends it, but the panel stays open and shows why its
  // buttons are disabled. Otherwise the recording would still be waiting when the lock is lifted.
  useEffect(() => {
    if (locked) setRecording(null);
  }, [locked]);

  // Shared by recording and restoring the defaults. The new bindings are kept in local state
  // whatever the save callback returns. If it returns false, the panel shows the new keys together
  // with the message that saving failed.
  const adopt = (next: ProjectionOperatorShortcutBindings) => {
    setBindings(next);
    setRecording(null);
    setMessage(onSaveShortcutBindings(next) ? "" : copy.shortcutSaveFailed);
  };

  // Handles a key press during a recording. An unsupported or conflicting key returns early
  // without ending the recording, so the operator can press another key at once.
  const record = (action: ProjectionOperatorShortcutAction, event: KeyboardEvent) => {
    // Tab would otherwise move the focus away and Enter would click the button, so neither could
    // be judged as a key. Stopping the propagation keeps the press from key handlers further up.
    event.preventDefault();
    event.stopPropagation();
    // Escape can't be bound here: it cancels the recording and keeps the old key.
    if (event.key === "Escape") return reset();
    // Combinations are refused. Pressing Shift alone already sets shiftKey, so it ends up here as
    // unsupported too.
    const hasModifier = event.metaKey || event.ctrlKey || event.altKey || event.shiftKey;
    const code = hasModifier ? null : normalizeProjectionOperatorShortcutCode(event);
    if (code === null) return setMessage(copy.shortcutUnsupported);
    // The action's own key is left out of the comparison, so pressing the key that it already has
    // is accepted. If "next" is being recorded and the key belongs to "blackout", the conflict
    // message appears and both keep their keys.
    if (SHORTCUT_ACTIONS.some((other) => other !== action && bindings[other] === code)) {
      return setMessage(copy.shortcutConflict);
    }
    // Checks the complete set as well, since the single code was only checked on its own. A null
    // result means that the set is refused.
    const next = normalizeProjectionOperatorShortcutBindings({ ...bindings, [action]: code });
    if (next === null) return setMessage(copy.shortcutUnsupported);
    adopt(next);
    // Uses the code just recorded, because "bindings" still holds the old set until the next
    // render.
    announce(`${copy[ACTION_LABELS[action]]}: ${shortcutCodeLabel(code, keyNames, layout)}`);
  };

  const lockedTitle = locked ? copy.shortcutLiveLocked : undefined;
  return (
    <div ref={area} className="lnq-operator-shortcuts">
      <button
        ref={trigger}
        id="keyboard-hint"
        type="button"
        className="lnq-operator-button lnq-operator-shortcuts__trigger"
        aria-label={copy.shortcutSettings}
        title={copy.shortcutSettings}
        aria-expanded={isOpen}
        aria-haspopup="dialog"
        onClick={() => {
          // The trigger works as a toggle. Opening also resets, so that no earlier message or
          // recording shows up.
          if (isOpen) return close();
          reset();
          setIsOpen(true);
        }}
        {...SHORTCUT_IGNORE}
      >
        ⌨
      </button>
      {isOpen && (
        <FloatingPanel
          anchor={trigger}
          className="lnq-operator-shortcuts__panel"
          role="dialog"
          aria-label={copy.shortcutSettings}
          {...SHORTCUT_IGNORE}
        >
          <div className="lnq-operator-shortcuts__head">
            <h2 className="lnq-operator-panel-heading">{copy.shortcutSettings}</h2>
            <button
              type="button"
              className="lnq-operator-shortcuts__close"
              aria-label={`${copy.shortcutSettings}: ${copy.shortcutDone}`}
              onClick={close}
            >
              ×
            </button>
          </div>
          <p className="lnq-operator-shortcuts__hint">
            {locked ? copy.shortcutLiveLocked : copy.shortcutSettingsHint}
          </p>
          <ul className="lnq-operator-shortcuts__actions">
            {SHORTCUT_ACTIONS.map((action) => {
              const label = copy[ACTION_LABELS[action]];
              // Follows the local bindings, so a newly recorded key shows without waiting for the
              // parent.
              const keyLabel = shortcutCodeLabel(bindings[action], keyNames, layout);
              return (
                <li key={action}>
                  <span>{label}</span>
                  <button
                    type="button"
                    className="lnq-operator-button lnq-operator-shortcuts__key"
                    aria-label={`${label}: ${keyLabel}`}
                    data-recording={recording === action}
                    disabled={locked}
                    title={lockedTitle}
                    onClick={() => {
                      setRecording(action);
                      setMessage("");
                      announce(copy.shortcutPressKey);
                    }}
                    onKeyDown={(event) => {
                      // Keys count only on the button that is recording. On an idle button Enter
                      // still clicks, which starts the recording, and that same press isn't taken
                      // as the new key.
                      if (recording === action) record(action, event);
                    }}
                  >
                    {recording === action ? copy.shortcutPressKey : keyLabel}
                  </button>
                </li>
              );
            })}
          </ul>
          <p className="lnq-operator-shortcuts__message" aria-live="polite">
            {message}
          </p>
          <div className="lnq-operator-shortcuts__buttons">
            <button
              type="button"
              className="lnq-operator-button"
              disabled={locked}
              title={lockedTitle}
              onClick={() => adopt({ ...DEFAULT_PROJECTION_OPERATOR_SHORTCUT_BINDINGS })}
            >
              {copy.shortcutRestoreDefaults}
            </button>
            <button
              type="button"
              className="lnq-operator-button lnq-operator-button--primary"
              onClick={close}
            >
              {copy.shortcutDone}
            </button>
          </div>
        </FloatingPanel>
      )}
    </div>
  );
}
