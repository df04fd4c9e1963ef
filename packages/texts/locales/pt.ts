import type { Translation } from "../text-table";
import type { Texts } from "./en";

export const pt: Translation<Texts> = {
  qlab: {
    linkFolder: {
      required:
        "Escolha Pública ou outra pasta partilhada para a ligação local ao QLab e atualize. Não são guardadas legendas nem credenciais da nuvem.",
    },
  },
};
