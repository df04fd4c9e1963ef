/*
 * Holds the Russian request to choose a shared folder for QLab, without naming the Public folder
 * as an example.
 */
import type { Translation } from "@lanternquill/projection-core/texts/text-table";
import type { Texts } from "./en";

export const ru: Translation<Texts> = {
  qlabLinkFolder: {
    required:
      "Выберите общую папку для локального подключения QLab и обновите. Субтитры и данные входа в облако там не сохраняются.",
  },
};
