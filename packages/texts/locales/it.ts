import type { Translation } from "../text-table";
import type { Texts } from "./en";

export const it: Translation<Texts> = {
  qlab: {
    linkFolder: {
      required:
        "Scegli Pubblica o un’altra cartella condivisa per il collegamento locale a QLab, poi aggiorna. Non vengono salvati sottotitoli o credenziali cloud.",
    },
  },
};
