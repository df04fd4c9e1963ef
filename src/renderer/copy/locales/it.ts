/*
 * Holds the Italian request to choose a shared folder for QLab; `Translation` accepts a table with
 * only this text.
 */
import type { Translation } from "@lanternquill/projection-core/texts/text-table";
import type { Texts } from "./en";

export const it: Translation<Texts> = {
  qlabLinkFolder: {
    required:
      "Scegli Pubblica o un’altra cartella condivisa per il collegamento locale a QLab, poi aggiorna. Non vengono salvati sottotitoli o credenziali cloud.",
  },
};
