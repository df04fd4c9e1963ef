import type { Translation } from "../text-table";
import type { Texts } from "./en";

export const de: Translation<Texts> = {
  projectorSettings: {
    scale: {
      savingSettings: "Einstellungen werden gespeichert…",
    },
  },
  projectionWindow: {
    toolbar: {
      windowTitle: "Orrivane Cue Vezevod-Projektionsausgabe",
      transparentLive: "Während Live nicht verfügbar",
      custom: "Eigene…",
      white: "Weiß",
      yellow: "Gelb",
      cyan: "Cyan",
      black: "Schwarz",
    },
  },
  qlab: {
    linkFolder: {
      required:
        "Wählen Sie Öffentlich oder einen anderen gemeinsamen Ordner für die lokale QLab-Verbindung und aktualisieren Sie. Untertitel und Cloud-Anmeldedaten werden dort nicht gespeichert.",
    },
  },
};
