/*
 * Holds the preview options of the operator console as React state and returns them with the
 * actions that change them. When another show is opened, remembered options replace the current
 * ones and the languages are fitted to its package. An action sets the state and then sends the
 * whole preference through the bridge. Restoring skips that last step, so opening a show saves
 * nothing.
 */
import type {
  OperatorPhoneOrientation,
  OperatorPreviewMode,
  OperatorPreviewPanelActions,
  OperatorPreviewPanelModel,
} from "@lanternquill/shared-ui/operator-console/console-records";
import { useEffect, useEffectEvent, useState } from "react";
import type { DodazezevSnapshot } from "../../../../common/contract/controller-snapshot";
import type { ConsolePreviewPreference } from "../../../../common/contract/settings-view";
import type { NativeOperatorHostOptions } from "../native-operator-options";

export type PreviewSettings = Pick<
  OperatorPreviewPanelModel,
  "previewSurfaceMode" | "orientation" | "screens" | "screenLangs"
>;

/** One slot for each phone that the console can show. */
const SLOTS = [0, 1, 2] as const;

/** The operator's preview options. The main process saves them for each show. */
export function useConsolePreview(
  {
    bridge,
    runOutputAction,
    onPreviewModeChange,
  }: Pick<NativeOperatorHostOptions, "bridge" | "runOutputAction" | "onPreviewModeChange">,
  { package: activePackage, projection: { settingsView } }: DodazezevSnapshot,
  previewMode: OperatorPreviewMode,
): { readonly settings: PreviewSettings; readonly actions: OperatorPreviewPanelActions } {
  const [mode, setMode] = useState(previewMode);
  const [orientation, setOrientation] = useState<OperatorPhoneOrientation>("horizontal");
  const [screens, setScreens] = useState(1);
  const [screenLangs, setScreenLangs] = useState<readonly string[]>(["", "", ""]);
  // Declared before the effect that restores, so on mount a remembered mode wins over this
  // argument.
  useEffect(() => setMode(previewMode), [previewMode]);

  const changeMode = (next: OperatorPreviewMode) => {
    setMode(next);
    onPreviewModeChange?.(next);
  };

  // Without a remembered preference, the mode, orientation and number of screens stay as they are,
  // but the languages are still fitted to the package.
  const restore = useEffectEvent(() => {
    const remembered = settingsView?.consolePreview;
    if (remembered) {
      changeMode(remembered.mode);
      setOrientation(remembered.orientation);
      setScreens(remembered.screens);
    }
    const languages = activePackage?.languages ?? [];
    setScreenLangs((shown) =>
      SLOTS.map((slot) => {
        // The first of these that the package contains wins. If nothing is remembered or shown
        // yet, a package with "de" and "en" gives "de", "en", "de", because the third slot falls
        // back to the first language.
        const wanted = [remembered?.languages[slot], shown[slot], languages[slot]];
        return wanted.find((language) => language && languages.includes(language)) ?? languages[0] ?? "";
      }),
    );
  });
  // Saved settings are left out of this key, so a snapshot that only brings them back doesn't run
  // the restore again.
  const show =
    activePackage &&
    [activePackage.packageId, activePackage.revisionId, ...activePackage.languages].join("\n");
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs for each show that is opened
  useEffect(() => restore(), [show]);

  // The state read here is still that of the last render, so the caller has to pass its new value
  // in the change, which is spread last and wins.
  const remember = (change: Partial<ConsolePreviewPreference>) => {
    if (!activePackage) return;
    const chosen = screenLangs.filter((language) => language !== "");
    const languages = chosen.length > 0 ? chosen : activePackage.languages.slice(0, 1);
    void runOutputAction(() =>
      bridge.rememberProjectionSettingsView({
        mode: settingsView?.mode ?? "unified",
        selectedOutputId: settingsView?.selectedOutputId ?? "main",
        consolePreview: { mode, orientation, screens, languages, ...change },
      }),
    );
  };

  return {
    settings: { previewSurfaceMode: mode, orientation, screens, screenLangs },
    actions: {
      setPreviewSurfaceMode: (next) => {
        changeMode(next);
        remember({ mode: next });
      },
      setOrientation: (next) => {
        setOrientation(next);
        remember({ orientation: next });
      },
      setScreens: (next) => {
        setScreens(next);
        remember({ screens: next });
      },
      onScreenLanguageChange: (slot, language) => {
        const languages = screenLangs.with(slot, language);
        setScreenLangs(languages);
        remember({ languages });
      },
    },
  };
}
