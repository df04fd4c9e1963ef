import type { Translation } from "../text-table";
import type { Texts } from "./en";

export const uk: Translation<Texts> = {
  qlab: {
    linkFolder: {
      required:
        "Виберіть спільну папку для локального підключення QLab та оновіть. Субтитри й облікові дані хмари там не зберігаються.",
    },
  },
};
