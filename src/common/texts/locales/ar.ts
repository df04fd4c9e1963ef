/*
 * Arabic texts for the projection window's toolbar and the notice about saving; keys left out
 * here, such as moveWindow, appear in English.
 */
import type { Translation } from "@lanternquill/projection-core/texts/text-table";
import type { Texts } from "./en";

export const ar: Translation<Texts> = {
  toolbar: {
    windowTitle: "إخراج العرض في Orrivane Cue Vezevod",
    transparentLive: "غير متاح أثناء Live",
    custom: "مخصص…",
    white: "أبيض",
    yellow: "أصفر",
    cyan: "سماوي",
    black: "أسود",
  },
  projectionScale: {
    savingSettings: "جارٍ حفظ الإعدادات…",
  },
};
