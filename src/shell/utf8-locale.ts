import { runProgram } from "./outside-programs";

/**
 * Environment variables for programs that exchange paths and texts with this one. If their locale isn't installed or has
 * another encoding, they fail for every letter that isn't ASCII. Their own texts stay in the user's language.
 */
export function utf8Locale(): Readonly<Record<string, string>> {
  const { LANGUAGE, LC_ALL, LC_MESSAGES, LANG } = process.env;
  return { LC_ALL: "C.UTF-8", LANGUAGE: LANGUAGE || LC_ALL || LC_MESSAGES || LANG || "" };
}

/** Whether the user's own locale is completely installed and uses UTF-8. */
export async function isUtf8Locale(): Promise<boolean> {
  const encoding = await runProgram("locale", ["charmap"]).catch(() => null);
  // The errors name missing parts. With a single one missing, most programs ignore the whole locale.
  return encoding?.output.trim() === "UTF-8" && encoding.errors === "";
}
