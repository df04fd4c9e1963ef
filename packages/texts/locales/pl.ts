import type { Translation } from "../text-table";
import type { Texts } from "./en";

export const pl: Translation<Texts> = {
  qlab: {
    linkFolder: {
      required:
        "Wybierz folder publiczny lub współdzielony dla lokalnego połączenia QLab i odśwież. Napisy ani dane logowania do chmury nie są tam zapisywane.",
    },
  },
};
