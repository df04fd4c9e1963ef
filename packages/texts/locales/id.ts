import type { Translation } from "../text-table";
import type { Texts } from "./en";

export const id: Translation<Texts> = {
  qlab: {
    linkFolder: {
      required:
        "Pilih folder Publik atau folder bersama untuk koneksi QLab lokal, lalu segarkan. Subtitle dan data masuk cloud tidak disimpan di sana.",
    },
  },
};
