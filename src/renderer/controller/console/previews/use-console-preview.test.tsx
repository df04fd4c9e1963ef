// @vitest-environment happy-dom
import { renderHook } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import type { ControllerBridge } from "../../../../common/contract/controller-bridge";
import type { ProjectionSettingsView } from "../../../../common/contract/settings-view";
import { settle } from "../../controller-page.test-data";
import { changed, preparedShow } from "../../prepared-show.test-data";
import { useConsolePreview } from "./use-console-preview";

/**
 * These fields aren't part of the preview choice. They have to come back unchanged in every saved
 * view.
 */
const settingsView: ProjectionSettingsView = { mode: "per-screen", selectedOutputId: "screen-b" };
const german = changed(preparedShow(), { projection: { settingsView } });

function openConsole() {
  const remembered: ProjectionSettingsView[] = [];
  const onPreviewModeChange = vi.fn();
  const options = {
    bridge: {
      // Saved views are collected but not written back into the snapshot, so the hook has to show
      // a new choice without waiting for one that contains it.
      rememberProjectionSettingsView: async (view) => {
        remembered.push(view);
        return { ok: true, code: "ok" };
      },
    } as ControllerBridge,
    runOutputAction: async (request: () => Promise<{ readonly ok: boolean }>) => (await request()).ok,
    onPreviewModeChange,
  };
  // The snapshot is the hook's only changing input. `push` rerenders the same hook instance with
  // another one, so its state is kept as it would be in a running console.
  const { result, rerender } = renderHook((snapshot) => useConsolePreview(options, snapshot, "projection"), {
    initialProps: german,
  });
  return { remembered, onPreviewModeChange, shown: () => result.current, push: rerender };
}

test("saves each choice without changing the other settings", async () => {
  const { remembered, shown } = openConsole();
  await settle(() => shown().actions.setPreviewSurfaceMode("mobile"));
  await settle(() => shown().actions.setScreens(3));
  await settle(() => shown().actions.onScreenLanguageChange(2, "en"));
  // Both expected views share this choice and differ in the languages. Changing screen index 2 to
  // "en" replaces the third entry alone: "de", "en", "de" becomes "de", "en", "en".
  const choice = { mode: "mobile", orientation: "horizontal", screens: 3 };
  expect(remembered.at(-2)).toEqual({
    ...settingsView,
    consolePreview: { ...choice, languages: ["de", "en", "de"] },
  });
  expect(remembered.at(-1)).toEqual({
    ...settingsView,
    consolePreview: { ...choice, languages: ["de", "en", "en"] },
  });
});

test("another show has its own choice, limited to the languages that it has", async () => {
  const { onPreviewModeChange, shown, push } = openConsole();
  // Makes a choice in the first show, so that the test would notice if it leaked into the next
  // one.
  await settle(() => shown().actions.onScreenLanguageChange(0, "en"));
  const consolePreview = {
    mode: "mobile",
    orientation: "vertical",
    screens: 2,
    languages: ["fr", "ja"],
  } as const;
  // The other package has no French, so the saved "fr" is replaced by "en", while "ja" on the
  // second screen is kept. The third entry was never saved and is filled in, although just two
  // screens are shown.
  const other = changed(german, {
    package: { packageId: "other", languages: ["ja", "en"] },
    projection: { settingsView: { ...settingsView, consolePreview } },
  });
  await settle(() => push(other));
  expect(shown().settings).toEqual({
    previewSurfaceMode: "mobile",
    orientation: "vertical",
    screens: 2,
    screenLangs: ["en", "ja", "ja"],
  });
  // The restored mode is reported to the owner too, without the operator having pressed anything.
  expect(onPreviewModeChange.mock.lastCall).toEqual(["mobile"]);

  // A snapshot of the same show, as sent after every cue.
  await settle(() => shown().actions.setScreens(1));
  // This snapshot still contains the saved value of two screens. The package is the same, so the
  // operator's newer choice of one must not be overwritten by it.
  await settle(() => push(changed(other, { phoneControl: { viewerCount: 1 } })));
  expect(shown().settings.screens).toBe(1);
});
