/*
 * Holds the Indonesian request to choose the Public or a shared folder, under the key that
 * `qlabLinkFolderMessage` reads.
 */
import type { Translation } from "@lanternquill/projection-core/texts/text-table";
import type { Texts } from "./en";

export const id: Translation<Texts> = {
  qlabLinkFolder: {
    required:
      "Pilih folder Publik atau folder bersama untuk koneksi QLab lokal, lalu segarkan. Subtitle dan data masuk cloud tidak disimpan di sana.",
  },
};
