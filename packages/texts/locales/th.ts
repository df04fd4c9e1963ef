/*
 * Supplies the Thai wording of one QLab message, which asks for a shared folder and a refresh.
 */
import type { Translation } from "../text-table";
import type { Texts } from "./en";

export const th: Translation<Texts> = {
  qlab: {
    linkFolder: {
      required:
        "เลือกโฟลเดอร์สาธารณะหรือโฟลเดอร์ที่ใช้ร่วมกันสำหรับการเชื่อมต่อ QLab ในเครื่อง แล้วรีเฟรช โดยไม่จัดเก็บคำบรรยายหรือข้อมูลเข้าสู่ระบบคลาวด์ไว้ที่นี่",
    },
  },
};
