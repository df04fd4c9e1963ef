/*
 * Holds the Ukrainian request to choose a shared folder for QLab, without naming the Public folder
 * as an example.
 */
import type { Translation } from "@lanternquill/projection-core/texts/text-table";
import type { Texts } from "./en";

export const uk: Translation<Texts> = {
  qlabLinkFolder: {
    required:
      "Виберіть спільну папку для локального підключення QLab та оновіть. Субтитри й облікові дані хмари там не зберігаються.",
  },
};
