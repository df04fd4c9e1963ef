import type { Translation } from "../text-table";
import type { Texts } from "./en";

export const fr: Translation<Texts> = {
  qlab: {
    linkFolder: {
      required:
        "Choisissez Public ou un autre dossier partagé pour la connexion QLab locale, puis actualisez. Aucun sous-titre ni identifiant cloud n’y est stocké.",
    },
  },
};
