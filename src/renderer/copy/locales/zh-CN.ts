/*
 * Holds the Simplified Chinese request to choose Public or another shared folder for the QLab
 * connection.
 */
import type { Translation } from "@lanternquill/projection-core/texts/text-table";
import type { Texts } from "./en";

export const zhCN: Translation<Texts> = {
  qlabLinkFolder: {
    required: "请选择“公共”或其他共享文件夹来建立本机 QLab 连接，然后刷新。这里不会保存字幕或云端登录资料。",
  },
};
