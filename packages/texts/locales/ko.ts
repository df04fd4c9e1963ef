/*
 * Holds one Korean QLab folder prompt; the declared type accepts the other groups' absence.
 */
import type { Translation } from "../text-table";
import type { Texts } from "./en";

export const ko: Translation<Texts> = {
  qlab: {
    linkFolder: {
      required:
        "로컬 QLab 연결에 사용할 공용 폴더를 선택한 뒤 새로 고침하세요. 자막이나 클라우드 로그인 정보는 저장되지 않습니다.",
    },
  },
};
