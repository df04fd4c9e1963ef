import { exactTexts, textsFor } from "@lanternquill/texts/texts";
import { nativeCopyPlatform, platformDisplayCopy } from "./platform-wording";

export type ProjectionToolbarCopy = Readonly<ReturnType<typeof projectionToolbarCopy>>;

/** Caption colours in the toolbar. `id` is the key of the colour's name. */
export const PROJECTION_TEXT_COLORS = [
  { id: "white", value: "#ffffff" },
  { id: "yellow", value: "#ffd60a" },
  { id: "cyan", value: "#5ad7ff" },
  { id: "black", value: "#000000" },
] as const satisfies readonly { id: keyof ProjectionToolbarCopy; value: string }[];

/** Texts of a projection window's toolbar, and the settings editor's texts about scale and saving. */
export function projectionToolbarCopy(locale = "en", platform = nativeCopyPlatform()) {
  const { projectionWindow, projectorSettings } = textsFor(locale);
  const { moveSubtitlesUp, moveSubtitlesDown } = projectorSettings.shared.actions;
  return platformDisplayCopy(
    {
      ...projectionWindow.toolbar,
      textColor: projectorSettings.shared.labels.textColor,
      moveSubtitlesUp,
      moveSubtitlesDown,
      ...exactTexts(locale).projectorSettings.scale,
    },
    platform,
  );
}
