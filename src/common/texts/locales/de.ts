/*
 * German texts for the projection window's toolbar and the notice about saving; "Live" stays
 * untranslated, and keys left out here appear in English.
 */
import type { Translation } from "@lanternquill/projection-core/texts/text-table";
import type { Texts } from "./en";

export const de: Translation<Texts> = {
  toolbar: {
    windowTitle: "Orrivane Cue Vezevod-Projektionsausgabe",
    transparentLive: "Während Live nicht verfügbar",
    custom: "Eigene…",
    white: "Weiß",
    yellow: "Gelb",
    cyan: "Cyan",
    black: "Schwarz",
  },
  projectionScale: {
    savingSettings: "Einstellungen werden gespeichert…",
  },
};
