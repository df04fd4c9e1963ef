/*
 * Keeps the preview options of the console in React state for as long as the component is mounted.
 * Only the surface mode is shared with the caller: it follows the argument, and a choice by the
 * operator is reported back.
 */
import type {
  OperatorPhoneOrientation,
  OperatorPreviewMode,
  OperatorPreviewPanelActions,
  OperatorPreviewPanelModel,
} from "@lanternquill/shared-ui/operator-console/console-records";
import { useEffect, useState } from "react";

type PreviewSettings = Pick<
  OperatorPreviewPanelModel,
  "previewSurfaceMode" | "orientation" | "screens" | "screenLangs"
>;

/** How the operator wants to see the previews. */
export function useConsolePreview(
  previewMode: OperatorPreviewMode,
  onPreviewModeChange: ((mode: OperatorPreviewMode) => void) | undefined,
): { readonly settings: PreviewSettings; readonly actions: OperatorPreviewPanelActions } {
  const [mode, setMode] = useState(previewMode);
  const [orientation, setOrientation] = useState<OperatorPhoneOrientation>("horizontal");
  const [screens, setScreens] = useState(1);
  const [screenLangs, setScreenLangs] = useState<readonly string[]>(["", "", ""]);
  // A new value from the caller replaces the operator's own choice, while the other options stay.
  useEffect(() => setMode(previewMode), [previewMode]);

  return {
    settings: { previewSurfaceMode: mode, orientation, screens, screenLangs },
    actions: {
      setPreviewSurfaceMode: (next) => {
        setMode(next);
        onPreviewModeChange?.(next);
      },
      setOrientation,
      setScreens,
      // Works from the latest state, so two changes before the next render both count.
      onScreenLanguageChange: (slot, language) => setScreenLangs((shown) => shown.with(slot, language)),
    },
  };
}
