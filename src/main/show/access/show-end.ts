import type { ControlSession } from "../services/control-session";

interface ShowEndOptions {
  readonly control: () => ControlSession;
  readonly changed: () => void;
  /** Saves the state of the show. Resolves to false on time-out. */
  readonly persist: () => Promise<boolean>;
  /** Resolves when everything is saved, even if that takes longer than `persist` waits. */
  readonly whenPersisted: () => Promise<void>;
}

/**
 * Saves the end of a show, then ends it on the phones. The stage is free for the next performance as soon as it is
 * saved: without a connection, the phones take minutes.
 */
export class ShowEnd {
  readonly #options: ShowEndOptions;
  /** Set while the end is being saved on this computer. True when that has succeeded. */
  #saving: Promise<boolean> | null = null;
  #isUnsaved = false;
  #onPhones = Promise.resolve(true);

  constructor(options: ShowEndOptions) {
    this.#options = options;
  }

  get isSaving(): boolean {
    return this.#saving !== null;
  }

  /** The end could not be saved on this computer. */
  get isUnsaved(): boolean {
    return this.#isUnsaved;
  }

  async whenSaved(): Promise<void> {
    await this.#saving;
  }

  /** Resolves when the phones have received the last end, or couldn't be reached. */
  whenOnPhones(): Promise<unknown> {
    return this.#onPhones;
  }

  /** Resolves to true when the phones have received the end. */
  async run(): Promise<boolean> {
    const { persist, changed } = this.#options;
    this.#saving = persist().catch(() => false);
    changed();
    this.#isUnsaved = !(await this.#saving);
    this.#saving = null;
    if (!this.#isUnsaved) return this.#endOnPhones();
    console.warn("[dodazezev-show] DODAZEZEV_END_LOCAL_RECOVERY_WRITE_FAILED");
    changed();
    void this.#endAfterLateSave();
    return false;
  }

  /** Ends the show on the phones once a slow disk has saved the end, unless the operator has ended the show again. */
  async #endAfterLateSave(): Promise<void> {
    await this.#options.whenPersisted();
    if (!this.#isUnsaved || this.#saving) return;
    this.#isUnsaved = false;
    await this.#endOnPhones();
  }

  #endOnPhones(): Promise<boolean> {
    const { control, changed } = this.#options;
    this.#onPhones = control().endShow();
    changed();
    return this.#onPhones.finally(changed);
  }
}
