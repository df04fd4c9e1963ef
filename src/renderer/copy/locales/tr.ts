/*
 * Holds the Turkish request to choose a shared folder for QLab, without naming the Public folder
 * as an example.
 */
import type { Translation } from "@lanternquill/projection-core/texts/text-table";
import type { Texts } from "./en";

export const tr: Translation<Texts> = {
  qlabLinkFolder: {
    required:
      "Yerel QLab bağlantısı için ortak bir klasör seçin ve yenileyin. Altyazılar ve bulut oturum bilgileri burada saklanmaz.",
  },
};
