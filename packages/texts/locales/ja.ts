import type { Translation } from "../text-table";
import type { Texts } from "./en";

export const ja: Translation<Texts> = {
  qlab: {
    linkFolder: {
      required:
        "ローカルQLab接続用に「パブリック」などの共有フォルダを選び、再読み込みしてください。字幕やクラウドのログイン情報は保存されません。",
    },
  },
};
