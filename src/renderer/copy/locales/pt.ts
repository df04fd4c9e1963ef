/*
 * Holds the Portuguese request to choose a shared folder for QLab; `Translation` accepts a table
 * with only this text.
 */
import type { Translation } from "@lanternquill/projection-core/texts/text-table";
import type { Texts } from "./en";

export const pt: Translation<Texts> = {
  qlabLinkFolder: {
    required:
      "Escolha Pública ou outra pasta partilhada para a ligação local ao QLab e atualize. Não são guardadas legendas nem credenciais da nuvem.",
  },
};
