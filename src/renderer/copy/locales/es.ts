/*
 * Holds the Spanish request to choose Public or another shared folder, stored under the key that
 * `qlabLinkFolderMessage` reads.
 */
import type { Translation } from "@lanternquill/projection-core/texts/text-table";
import type { Texts } from "./en";

export const es: Translation<Texts> = {
  qlabLinkFolder: {
    required:
      "Elija Público u otra carpeta compartida para la conexión local con QLab y actualice. No se guardan subtítulos ni credenciales de la nube.",
  },
};
