/*
 * Gives the Arabic wording of the QLab folder prompt and leaves out the other texts.
 */
import type { Translation } from "@lanternquill/projection-core/texts/text-table";
import type { Texts } from "./en";

export const ar: Translation<Texts> = {
  qlabLinkFolder: {
    required:
      "اختر مجلدًا مشتركًا لاتصال QLab المحلي، ثم حدّث. لا تُحفظ فيه الترجمة أو بيانات تسجيل الدخول السحابي.",
  },
};
