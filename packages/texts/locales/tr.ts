import type { Translation } from "../text-table";
import type { Texts } from "./en";

export const tr: Translation<Texts> = {
  qlab: {
    linkFolder: {
      required:
        "Yerel QLab bağlantısı için ortak bir klasör seçin ve yenileyin. Altyazılar ve bulut oturum bilgileri burada saklanmaz.",
    },
  },
};
