/*
 * Supplies the Vietnamese wording of one QLab message; textTable fills in English for keys left
 * out.
 */
import type { Translation } from "../text-table";
import type { Texts } from "./en";

export const vi: Translation<Texts> = {
  qlab: {
    linkFolder: {
      required:
        "Chọn thư mục Công cộng hoặc thư mục dùng chung cho kết nối QLab cục bộ, rồi làm mới. Không lưu phụ đề hay thông tin đăng nhập đám mây tại đây.",
    },
  },
};
