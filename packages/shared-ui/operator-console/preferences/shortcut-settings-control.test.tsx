// @vitest-environment happy-dom
import { DEFAULT_PROJECTION_OPERATOR_SHORTCUT_BINDINGS } from "@lanternquill/projection-core/operator/shortcuts";
import { fireEvent, screen, waitFor } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { showConsole } from "../operator-console.test-data";
import { ShortcutSettingsControl } from "./shortcut-settings-control";

/**
 * Short texts of the test's own, so that the checks don't depend on the wording of the real copy.
 */
const copy = {
  previousCue: "Previous cue",
  nextCue: "GO",
  blackout: "Dark",
  shortcutSettings: "Shortcuts",
  shortcutSettingsHint: "Select an action.",
  shortcutLiveLocked: "End Show first.",
  shortcutPressKey: "Press a key…",
  shortcutRestoreDefaults: "Restore defaults",
  shortcutDone: "Done",
  shortcutUnsupported: "Unsupported.",
  shortcutConflict: "Taken.",
  shortcutSaveFailed: "Not saved.",
};

/**
 * `isSaved` is what the save handler returns. With false, saving fails.
 */
function openSettings({ isSaved = true } = {}) {
  const onSave = vi.fn(() => isSaved);
  // Both versions differ only in `locked`. The control keeps its place in the tree, so `lock`
  // reaches the mounted one with its panel open and its recording running.
  const settings = (locked: boolean) => ({
    controls: {
      auxiliaryUtility: (
        <ShortcutSettingsControl
          active
          copy={copy}
          locked={locked}
          shortcutBindings={DEFAULT_PROJECTION_OPERATOR_SHORTCUT_BINDINGS}
          onSaveShortcutBindings={onSave}
        />
      ),
    },
  });
  const update = showConsole(settings(false));
  fireEvent.click(screen.getByRole("button", { name: "Shortcuts" }));
  return { onSave, lock: () => update(settings(true)) };
}

/**
 * The button's name starts with the action and a colon, and the rest may change with the binding.
 * Only the start is matched, and the button is looked up anew each time.
 */
const keyOf = (action: string) => screen.getByRole("button", { name: new RegExp(`^${action}: `) });
const message = () => document.querySelector("[aria-live=polite]")?.textContent;

test("keeps recording until the operator presses a free key without modifiers", () => {
  const { onSave } = openSettings();
  fireEvent.click(keyOf("GO"));
  expect(keyOf("GO").textContent).toBe("Press a key…");

  // K is free, so it is the Shift key that makes this press unsupported.
  fireEvent.keyDown(keyOf("GO"), { code: "KeyK", key: "K", shiftKey: true });
  expect(message()).toBe("Unsupported.");
  fireEvent.keyDown(keyOf("GO"), { code: "Tab", key: "Tab" });
  expect(message()).toBe("Unsupported.");
  // Space belongs to the blackout by default, so it is supported but already taken.
  fireEvent.keyDown(keyOf("GO"), { code: "Space", key: " " });
  expect(message()).toBe("Taken.");
  expect(onSave).not.toHaveBeenCalled();

  // No second click on the button: the three refused keys must have left the recording active. An
  // accepted key also clears the message.
  fireEvent.keyDown(keyOf("GO"), { code: "KeyK", key: "k" });
  expect(message()).toBe("");
  expect(keyOf("GO").textContent).toBe("K");
  // The handler gets the complete set, including the two bindings that didn't change.
  expect(onSave).toHaveBeenCalledExactlyOnceWith({ previous: "ArrowLeft", next: "KeyK", blackout: "Space" });

  fireEvent.click(screen.getByRole("button", { name: "Restore defaults" }));
  expect(keyOf("GO").textContent).toBe("→");
  expect(onSave).toHaveBeenLastCalledWith(DEFAULT_PROJECTION_OPERATOR_SHORTCUT_BINDINGS);
});

test("labels a key with the letter on the operator's own keyboard", async () => {
  // Layout of a German keyboard, where the key with the code "KeyY" prints Z.
  const getLayoutMap = async () => new Map([["KeyY", "z"]]);
  // Inherits everything else from the existing navigator and adds only `keyboard`.
  vi.stubGlobal("navigator", Object.assign(Object.create(navigator), { keyboard: { getLayoutMap } }));
  openSettings();
  fireEvent.click(keyOf("GO"));
  fireEvent.keyDown(keyOf("GO"), { code: "KeyY", key: "z" });
  // The layout comes from a promise, so the label may fall back to "Y" until it arrives.
  await waitFor(() => expect(keyOf("GO").textContent).toBe("Z"));
  vi.unstubAllGlobals();
});

test("applies a binding that could not be saved, and shows the failure", () => {
  openSettings({ isSaved: false });
  fireEvent.click(keyOf("GO"));
  fireEvent.keyDown(keyOf("GO"), { code: "KeyK", key: "k" });
  // The `shortcutBindings` prop still holds the defaults, so this "K" comes from the control's own
  // state.
  expect(keyOf("GO").textContent).toBe("K");
  expect(message()).toBe("Not saved.");
});

test("the first Escape ends the recording, and the second closes the panel", () => {
  openSettings();
  fireEvent.click(keyOf("GO"));
  fireEvent.keyDown(keyOf("GO"), { key: "Escape" });
  // The button can still be found, so the first Escape has left the panel open.
  expect(keyOf("GO").textContent).toBe("→");
  // Puts the focus on the button that opened the panel. The last check then proves that closing
  // takes the focus away from it, so that the next Space doesn't press it.
  screen.getByRole("button", { name: "Shortcuts" }).focus();
  fireEvent.keyDown(keyOf("GO"), { key: "Escape" });
  expect(screen.queryByRole("dialog")).toBeNull();
  expect(document.activeElement).toBe(document.body);
});

test("going live ends the recording and locks the bindings", () => {
  const { lock } = openSettings();
  fireEvent.click(keyOf("GO"));
  // The recording is still waiting for a key at this moment.
  lock();
  for (const control of [keyOf("GO"), screen.getByRole("button", { name: "Restore defaults" })]) {
    expect(control).toMatchObject({ disabled: true, title: "End Show first." });
  }
  // The label shows the old binding again instead of the prompt, so the unfinished recording has
  // been dropped.
  expect(keyOf("GO").textContent).toBe("→");
});
