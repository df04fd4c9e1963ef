import type { Translation } from "../text-table";
import type { Texts } from "./en";

export const ru: Translation<Texts> = {
  qlab: {
    linkFolder: {
      required:
        "Выберите общую папку для локального подключения QLab и обновите. Субтитры и данные входа в облако там не сохраняются.",
    },
  },
};
