import { readFile, rename, rm, stat } from "node:fs/promises";
import path from "node:path";
import { flushFolder, replaceFile } from "../../disk/replace-file";
import {
  MAX_SUBTITLE_RECEIPT_BYTES,
  NativeSubtitleReceiptSchema,
  type SubtitleAttempt,
} from "./subtitle-receipt";

/** Saves the attempt in progress, so that it can be finished or cancelled after a crash. */
export class ReceiptFile {
  constructor(private readonly file: string) {}

  /** Null if no attempt was interrupted. Throws once for a damaged file. */
  async load(): Promise<SubtitleAttempt | null> {
    const text = await this.#read();
    if (text === null) return null;
    try {
      return attemptOf(text);
    } catch (error) {
      // A damaged file would prevent every later correction, so it is set aside. The control targets still know the
      // state of the interrupted one.
      await rename(this.file, `${this.file}.unreadable`);
      throw error;
    }
  }

  async save(attempt: SubtitleAttempt): Promise<void> {
    await replaceFile(this.file, JSON.stringify(NativeSubtitleReceiptSchema.parse(attempt)));
  }

  async clear(): Promise<void> {
    await rm(this.file, { force: true });
    await flushFolder(path.dirname(this.file));
  }

  async #read(): Promise<string | null> {
    try {
      const { size } = await stat(this.file);
      return size > MAX_SUBTITLE_RECEIPT_BYTES ? "too large" : await readFile(this.file, "utf8");
    } catch (error) {
      if (error instanceof Error && "code" in error && error.code === "ENOENT") return null;
      throw error;
    }
  }
}

function attemptOf(text: string): SubtitleAttempt {
  const receipt = NativeSubtitleReceiptSchema.parse(JSON.parse(text));
  if (receipt.version === 2) return receipt;
  // Version 1 doesn't contain the owner, so the attempt can only be cancelled.
  return { ...receipt, version: 2, phase: "pending", owner: null, cancelRequired: true };
}
