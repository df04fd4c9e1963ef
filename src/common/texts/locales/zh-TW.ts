/*
 * Traditional Chinese texts for the projection window's toolbar and the notice about saving; keys
 * left out here appear in English.
 */
import type { Translation } from "@lanternquill/projection-core/texts/text-table";
import type { Texts } from "./en";

export const zhTW: Translation<Texts> = {
  toolbar: {
    windowTitle: "Orrivane Cue Vezevod 投影輸出",
    transparentLive: "Live 期間無法使用",
    custom: "自訂…",
    white: "白",
    yellow: "黃",
    cyan: "青",
    black: "黑",
  },
  projectionScale: {
    savingSettings: "正在儲存設定…",
  },
};
