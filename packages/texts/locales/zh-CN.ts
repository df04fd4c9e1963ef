/*
 * Supplies Simplified Chinese texts as a partial record, which textTable merges over the English
 * one. The tables know it as "zh-CN", so a plain "zh" doesn't find it.
 */
import type { Translation } from "../text-table";
import type { Texts } from "./en";

export const zhCN: Translation<Texts> = {
  projectorSettings: {
    scale: {
      savingSettings: "正在保存设置…",
    },
  },
  projectionWindow: {
    toolbar: {
      windowTitle: "Orrivane Cue Vezevod 投影输出",
      transparentLive: "Live 期间无法使用",
      transparentUnsupported: "此桌面无法显示透明窗口。",
      custom: "自定义…",
      white: "白",
      yellow: "黄",
      cyan: "青",
      black: "黑",
    },
  },
  qlab: {
    linkFolder: {
      required:
        "请选择“公共”或其他共享文件夹来建立本机 QLab 连接，然后刷新。这里不会保存字幕或云端登录资料。",
    },
  },
};
