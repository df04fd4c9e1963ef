import type { Translation } from "../text-table";
import type { Texts } from "./en";

export const ar: Translation<Texts> = {
  projectorSettings: {
    scale: {
      savingSettings: "جارٍ حفظ الإعدادات…",
    },
  },
  projectionWindow: {
    toolbar: {
      windowTitle: "إخراج العرض في Orrivane Cue Vezevod",
      transparentLive: "غير متاح أثناء Live",
      transparentUnsupported: "سطح المكتب هذا لا يعرض نوافذ شفافة.",
      custom: "مخصص…",
      white: "أبيض",
      yellow: "أصفر",
      cyan: "سماوي",
      black: "أسود",
    },
  },
  qlab: {
    linkFolder: {
      required:
        "اختر مجلدًا مشتركًا لاتصال QLab المحلي، ثم حدّث. لا تُحفظ فيه الترجمة أو بيانات تسجيل الدخول السحابي.",
    },
  },
};
