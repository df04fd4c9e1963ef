import { createCipheriv, createDecipheriv, randomBytes } from "node:crypto";
import type { DecryptedSecret, SecureStorage } from "../../src/shell/contract";

/** Seals for real, under a key that the test can take away. Two with the same key are one keyring. */
export class KeyringDouble implements SecureStorage {
  /** A hanging keyring answers nothing, and a locked one fails. */
  mood: "works" | "hangs" | "fails" | "absent" = "works";
  /** Asks for every value to be sealed anew. */
  shouldEncryptAgain = false;

  constructor(public key: Uint8Array = randomBytes(32)) {}

  async isAvailable(): Promise<boolean> {
    await this.#answer();
    return this.mood !== "absent";
  }

  async encrypt(plaintext: string): Promise<Uint8Array> {
    await this.#answer();
    const nonce = randomBytes(12);
    const cipher = createCipheriv("aes-256-gcm", this.key, nonce);
    const sealed = Buffer.concat([cipher.update(plaintext, "utf8"), cipher.final()]);
    return Buffer.concat([nonce, cipher.getAuthTag(), sealed]);
  }

  async decrypt(sealed: Uint8Array): Promise<DecryptedSecret> {
    await this.#answer();
    const decipher = createDecipheriv("aes-256-gcm", this.key, sealed.subarray(0, 12));
    decipher.setAuthTag(sealed.subarray(12, 28));
    const plaintext = Buffer.concat([decipher.update(sealed.subarray(28)), decipher.final()]);
    return { plaintext: plaintext.toString("utf8"), shouldEncryptAgain: this.shouldEncryptAgain };
  }

  async #answer(): Promise<void> {
    if (this.mood === "hangs") await new Promise(() => undefined);
    if (this.mood === "fails") throw new Error("The keyring is locked.");
  }
}
