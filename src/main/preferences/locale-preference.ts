import { readFileSync } from "node:fs";
import * as z from "zod";
import { type DodazezevUiLocale, DodazezevUiLocaleSchema } from "../../common/ui-locale";
import { replaceFile } from "../disk/replace-file";
import { SerialQueue } from "../disk/serial-queue";

export const LocalePreferenceSchema = z.strictObject({
  schemaVersion: z.literal(1),
  locale: DodazezevUiLocaleSchema,
});

/** The language that the operator has chosen for all windows, menus and dialogs. */
export class LocalePreference {
  readonly #filePath: string | null;
  readonly #writes = new SerialQueue();
  #choice: DodazezevUiLocale | null;

  /** Without a file, the choice is only kept until the program quits. */
  constructor(filePath: string | null = null) {
    this.#filePath = filePath;
    this.#choice = readLocaleChoice(filePath);
  }

  current(systemLocale: string): string {
    return this.#choice ?? systemLocale;
  }

  /** Rejects if the choice can't be saved. The previous language then stays. */
  set(locale: DodazezevUiLocale): Promise<void> {
    return this.#writes.run(async () => {
      if (this.#filePath !== null) await saveLocaleChoice(this.#filePath, locale);
      this.#choice = locale;
    });
  }
}

/** Returns null if nothing was chosen or the file is invalid. */
export function readLocaleChoice(filePath: string | null): DodazezevUiLocale | null {
  if (filePath === null) return null;
  try {
    return LocalePreferenceSchema.parse(JSON.parse(readFileSync(filePath, "utf8"))).locale;
  } catch {
    return null;
  }
}

async function saveLocaleChoice(filePath: string, locale: DodazezevUiLocale): Promise<void> {
  const preference: z.infer<typeof LocalePreferenceSchema> = { schemaVersion: 1, locale };
  try {
    await replaceFile(filePath, `${JSON.stringify(preference)}\n`);
  } catch (cause) {
    throw new Error("Interface language could not be saved locally.", { cause });
  }
}
