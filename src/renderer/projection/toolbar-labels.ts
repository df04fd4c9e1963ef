/*
 * Gathers the toolbar's texts from several sources into one record per locale and writes them into
 * the page. `toolbarCopy` builds the record, and `labelToolbar` puts it on elements found by their
 * ids, so a missing element throws. Some get visible text, some an accessible name, and some a
 * name with a tooltip. Labels that depend on the state of the show aren't written here.
 */
import { projectionSettingsSharedCopy } from "@lanternquill/projection-core/settings/projection-settings-copy";
import { getDozCopy } from "@lanternquill/shared-ui/operator-console/copy/doz-copy";
import { cachedTexts } from "@lanternquill/texts/texts";
import { mainWindowHint } from "../../common/texts/native-copy";
import { projectionToolbarCopy } from "../../common/texts/projection-toolbar-copy";
import { pageElement, setNameAndTooltip, setText } from "./page-elements";

/**
 * Derived from the function, so a text added to the record is known to `labelToolbar` without a
 * second declaration.
 */
export type ToolbarCopy = ReturnType<typeof toolbarCopy>;

/** Returns the same record each time, until another translation is loaded. */
export const toolbarCopy = cachedTexts((locale) => {
  const { labels, actions } = projectionSettingsSharedCopy(locale);
  const { projectionSetup } = getDozCopy(locale).projectionV1;
  // The spread comes first, so a field named below it wins over one of the same name in
  // `projectionToolbarCopy`.
  return {
    ...projectionToolbarCopy(locale),
    consoleHint: mainWindowHint(locale),
    auto: actions.auto,
    textSize: labels.textSize,
    safeArea: labels.safeArea,
    fineTune: labels.fineTune,
    fineTuneReadout: projectionSetup.labels.fineTuneReadout,
    moveSubtitlesLeft: projectionSetup.actions.moveSubtitlesLeft,
    moveSubtitlesRight: projectionSetup.actions.moveSubtitlesRight,
    resetOffset: projectionSetup.actions.resetOffset,
  };
});

/** Writes the labels that depend only on the language. */
export function labelToolbar(toolbar: HTMLElement, copy: ToolbarCopy): void {
  document.title = copy.windowTitle;
  toolbar.ariaLabel = copy.controlsLabel;

  setText(pageElement("console-hint"), copy.consoleHint);

  pageElement("projection-window-drag").ariaLabel = copy.moveWindow;

  pageElement("font-size-decrease").ariaLabel = copy.decreaseTextSize;
  pageElement("font-size-increase").ariaLabel = copy.increaseTextSize;
  setText(pageElement("font-size-auto"), copy.auto);
  // The visible word alone doesn't say what is automatic, so the accessible name adds the text
  // size.
  pageElement("font-size-auto").ariaLabel = `${copy.auto} · ${copy.textSize}`;
  pageElement("projection-canvas-info").ariaLabel = `${copy.sourceCanvas} / ${copy.outputScale}`;

  setText(pageElement("position-toggle"), copy.fineTune);
  // The panel has the same name as the button above, which ties the two together for a screen
  // reader.
  pageElement("position-panel").ariaLabel = copy.fineTune;
  pageElement("position-up").ariaLabel = copy.moveSubtitlesUp;
  pageElement("position-left").ariaLabel = copy.moveSubtitlesLeft;
  pageElement("position-right").ariaLabel = copy.moveSubtitlesRight;
  pageElement("position-down").ariaLabel = copy.moveSubtitlesDown;
  setText(pageElement("position-reset"), copy.resetOffset);
  // The accessible name takes precedence over the visible text, so a screen reader announces the
  // longer hint.
  setNameAndTooltip(pageElement("position-reset"), copy.resetPositionHint);

  setText(pageElement("safe-area-toggle"), copy.safeArea);
  setNameAndTooltip(pageElement("text-color-toggle"), copy.textColor);
  setText(pageElement("text-color-custom-label"), copy.custom);
  // The colour names are made by `colorItem`, so the menu items have to be inside the toolbar
  // before this runs. Otherwise they stay without text.
  for (const label of toolbar.querySelectorAll<HTMLElement>("[data-color-label]")) {
    // The ids of the fixed colours serve as keys of the copy. A new colour needs a text under its
    // id and a place in this cast.
    setText(label, copy[label.dataset.colorLabel as "white" | "yellow" | "cyan" | "black"]);
  }
  setText(pageElement("transparent-toggle"), copy.transparent);
  setNameAndTooltip(pageElement("fullscreen-toggle"), copy.toggleFullscreen);
  setNameAndTooltip(pageElement("close-window"), copy.closeWindow);
}
