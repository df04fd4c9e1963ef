/*
 * Supplies Traditional Chinese texts, merged over English when first read. Only the exact tag
 * "zh-TW" finds them: "zh-HK" is reduced to "zh", which has no entry.
 */
import type { Translation } from "../text-table";
import type { Texts } from "./en";

export const zhTW: Translation<Texts> = {
  projectorSettings: {
    scale: {
      savingSettings: "正在儲存設定…",
    },
  },
  projectionWindow: {
    toolbar: {
      windowTitle: "Orrivane Cue Vezevod 投影輸出",
      transparentLive: "Live 期間無法使用",
      custom: "自訂…",
      white: "白",
      yellow: "黃",
      cyan: "青",
      black: "黑",
    },
  },
  qlab: {
    linkFolder: {
      required:
        "請選擇「公用」或其他共用資料夾來建立本機 QLab 連線，然後重新整理。這裡不會儲存字幕或雲端登入資料。",
    },
  },
};
