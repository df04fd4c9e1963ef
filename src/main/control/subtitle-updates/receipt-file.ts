import { readFile, rename, rm, stat } from "node:fs/promises";
import path from "node:path";
import { flushFolder, replaceFile } from "../../disk/replace-file";
import {
  MAX_SUBTITLE_RECEIPT_BYTES,
  NativeSubtitleReceiptSchema,
  type SubtitleAttempt,
} from "./subtitle-receipt";

/** Holds the attempt that is under way: after a crash it is all that is known of it. */
export class ReceiptFile {
  constructor(private readonly file: string) {}

  /** Null when no attempt was left open. Fails once for a file that cannot be understood. */
  async load(): Promise<SubtitleAttempt | null> {
    const text = await this.#read();
    if (text === null) return null;
    try {
      return attemptOf(text);
    } catch (error) {
      // Left there, it would stop every later correction. What became of its own, the control targets still know.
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
  // An earlier program did not write down whose attempt it was, so it can only be taken back.
  return { ...receipt, version: 2, phase: "pending", owner: null, cancelRequired: true };
}
