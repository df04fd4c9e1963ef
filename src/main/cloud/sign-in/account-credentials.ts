import { setTimeout as sleep } from "node:timers/promises";
import { SerialQueue } from "../../disk/serial-queue";
import type { StoredCloudCredential } from "../client/identity-exchange";
import type { Account, AccountState } from "./account";
import type { CloudCredentialStore } from "./cloud-credential-store";
import { CloudCredentialStoreError } from "./cloud-credential-store-error";

/** If the keyring takes longer, the user is still typing its password or choosing one. */
const KEYRING_WAIT_MS = 1000;

export type CredentialStore = Pick<CloudCredentialStore, "prepare" | "save" | "load" | "clear">;

/**
 * Serializes access to the credential file. A load or save is skipped when the account has changed by its turn.
 * Removals always run, or a sign-out could be undone by whatever the operator does while the keyring is slow.
 */
export class AccountCredentials {
  readonly #queue = new SerialQueue();
  readonly #store: CredentialStore;
  readonly #account: Account;
  /** Generation of the account whose credential is in the file, or null if nothing was saved in this run. */
  #savedGeneration: number | null = null;
  /** Saved when the user has answered the keyring's question. */
  #unsaved: { readonly generation: number; readonly credential: StoredCloudCredential } | null = null;

  constructor(store: CredentialStore, account: Account) {
    this.#store = store;
    this.#account = account;
  }

  prepare(): Promise<void> {
    return this.#store.prepare();
  }

  load(generation: number): Promise<StoredCloudCredential | null> {
    return this.#queue.run(async () => (this.#account.isCurrent(generation) ? this.#store.load() : null));
  }

  /**
   * Throws instead of replacing a saved credential by one that can't be saved and would be lost when the program ends.
   * Doesn't wait for an answer to the keyring's question: the account is saved after that.
   */
  save(generation: number, credential: StoredCloudCredential): Promise<{ readonly persisted: boolean }> {
    const isInFile = this.#account.state.persistence === "keychain";
    return this.#queue.run(async () => {
      if (!this.#account.isCurrent(generation)) return { persisted: false };
      if (!isInFile && !(await this.#hasKeyringAnswered())) {
        await this.#store.clear();
        if (!this.#unsaved) void this.#saveLater();
        this.#unsaved = { generation, credential };
        return { persisted: false };
      }
      const result = await this.#store.save(credential, { preserveExistingOnUnavailable: isInFile });
      if (result.persisted) this.#savedGeneration = generation;
      else if (isInFile) throw new CloudCredentialStoreError("secure_storage_unavailable");
      return result;
    });
  }

  #hasKeyringAnswered(): Promise<boolean> {
    const answered = this.#store.prepare().then(() => true);
    return Promise.race([answered, sleep(KEYRING_WAIT_MS, false, { ref: false })]);
  }

  async #saveLater(): Promise<void> {
    await this.#store.prepare();
    const unsaved = this.#unsaved;
    this.#unsaved = null;
    if (!unsaved) return;
    const { generation, credential } = unsaved;
    const { persisted } = await this.save(generation, credential).catch(() => ({ persisted: false }));
    if (persisted && this.#account.isCurrent(generation)) this.#account.change({ persistence: "keychain" });
  }

  clear(): Promise<void> {
    return this.#queue.run(() => this.#store.clear());
  }

  /**
   * Undoes what a cancelled sign-in has saved. Always runs: otherwise, if the next sign-in failed as well, the file
   * would still contain the account of the cancelled one.
   */
  undoSave(cancelledGeneration: number, before: AccountState): Promise<"unchanged" | "emptied"> {
    return this.#queue.run(async () => {
      if (this.#savedGeneration !== cancelledGeneration) return "unchanged";
      if (before.persistence === "keychain" && before.storedCredential) {
        const options = { preserveExistingOnUnavailable: true };
        const { persisted } = await this.#store
          .save(before.storedCredential, options)
          .catch(() => ({ persisted: false }));
        if (persisted) return "unchanged";
      }
      await this.#store.clear().catch(() => this.#store.clear().catch(() => undefined));
      return "emptied";
    });
  }
}
