/*
 * Holds the Traditional Chinese request to choose Public or another shared folder for the QLab
 * connection.
 */
import type { Translation } from "@lanternquill/projection-core/texts/text-table";
import type { Texts } from "./en";

export const zhTW: Translation<Texts> = {
  qlabLinkFolder: {
    required:
      "請選擇「公用」或其他共用資料夾來建立本機 QLab 連線，然後重新整理。這裡不會儲存字幕或雲端登入資料。",
  },
};
