/*
 * Gives the German wording of the QLab folder prompt and leaves out the other texts that `en.ts`
 * defines.
 */
import type { Translation } from "@lanternquill/projection-core/texts/text-table";
import type { Texts } from "./en";

export const de: Translation<Texts> = {
  qlabLinkFolder: {
    required:
      "Wählen Sie Öffentlich oder einen anderen gemeinsamen Ordner für die lokale QLab-Verbindung und aktualisieren Sie. Untertitel und Cloud-Anmeldedaten werden dort nicht gespeichert.",
  },
};
