/*
 * Holds the Polish request to choose a public or shared folder, under the key that
 * `qlabLinkFolderMessage` reads.
 */
import type { Translation } from "@lanternquill/projection-core/texts/text-table";
import type { Texts } from "./en";

export const pl: Translation<Texts> = {
  qlabLinkFolder: {
    required:
      "Wybierz folder publiczny lub współdzielony dla lokalnego połączenia QLab i odśwież. Napisy ani dane logowania do chmury nie są tam zapisywane.",
  },
};
