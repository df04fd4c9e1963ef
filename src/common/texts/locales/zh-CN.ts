/*
 * Simplified Chinese texts for the projection window's toolbar and the notice about saving; keys
 * left out here appear in English.
 */
import type { Translation } from "@lanternquill/projection-core/texts/text-table";
import type { Texts } from "./en";

export const zhCN: Translation<Texts> = {
  toolbar: {
    windowTitle: "Orrivane Cue Vezevod 投影输出",
    transparentLive: "Live 期间无法使用",
    custom: "自定义…",
    white: "白",
    yellow: "黄",
    cyan: "青",
    black: "黑",
  },
  projectionScale: {
    savingSettings: "正在保存设置…",
  },
};
