import { dodazezevCopy } from "../../common/texts/dodazezev-copy";
import { nativeMigrationCopy } from "../../common/texts/native-copy";
import { DODAZEZEV_WINDOW_TITLE } from "../../common/texts/platform-wording";
import type { Dialogs, MessageBoxOptions } from "../../shell/contract";

/** What the import asks and tells the operator. */
export class ImportDialogs {
  readonly #dialogs: Dialogs;
  readonly #locale: string;
  readonly #copy;

  constructor(dialogs: Dialogs, locale: string) {
    this.#dialogs = dialogs;
    this.#locale = locale;
    this.#copy = nativeMigrationCopy(locale);
  }

  offer(): Promise<boolean> {
    const { updateLater } = dodazezevCopy(this.#locale);
    return this.#confirm(this.#copy.offer, [updateLater, this.#importLabel]);
  }

  confirmRestart(): Promise<boolean> {
    const { cancelSignIn } = dodazezevCopy(this.#locale);
    return this.#confirm(this.#copy.restart, [cancelSignIn, this.#copy.restartButton]);
  }

  async tellBlocked(): Promise<void> {
    await this.#show({ kind: "info", message: this.#copy.blocked, buttons: ["OK"] });
  }

  async tellFailed(error: unknown): Promise<void> {
    const detail = failureDetail(error);
    await this.#show({ kind: "warning", message: this.#copy.failed, detail, buttons: ["OK"] });
  }

  /** With the choice the system lets the program into the folder. Null when there was none. */
  chooseFolder(startPath: string): Promise<string | null> {
    return this.#dialogs.openFile({
      title: this.#copy.grant,
      startPath,
      buttonLabel: this.#importLabel,
      foldersOnly: true,
      // The folder lies in one that the system hides.
      showsHiddenFiles: true,
    });
  }

  get #importLabel(): string {
    return this.#copy.menu.replace(/…$/, "");
  }

  /** Return and Escape leave everything as it is. */
  async #confirm(message: string, buttons: readonly [decline: string, accept: string]): Promise<boolean> {
    const { detail } = this.#copy;
    const box = { message, detail, buttons, defaultButton: 0, cancelButton: 0 };
    return (await this.#show({ kind: "question", ...box })) === 1;
  }

  #show(box: Omit<MessageBoxOptions, "title">): Promise<number> {
    return this.#dialogs.messageBox({ title: DODAZEZEV_WINDOW_TITLE, ...box });
  }
}

/** A system's own message may name private folders. */
function failureDetail(error: unknown): string {
  const message = error instanceof Error ? error.message : "";
  return /^PROFILE_MIGRATION_[A-Z_]+$/.test(message) ? message : "PROFILE_MIGRATION_UNAVAILABLE";
}
