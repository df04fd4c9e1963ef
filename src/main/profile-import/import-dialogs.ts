import { textsFor } from "@lanternquill/texts/texts";
import { nativeMigrationCopy } from "../../common/texts/native-copy";
import { DODAZEZEV_WINDOW_TITLE } from "../../common/texts/platform-wording";
import type { Dialogs, MessageBoxOptions } from "../../shell/contract";
import { ProfileMigrationError } from "./profile-migration-error";

/** The import's questions and messages for the operator. */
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
    const { later } = textsFor(this.#locale).common;
    return this.#confirm(this.#copy.offer, [later, this.#importLabel]);
  }

  confirmRestart(): Promise<boolean> {
    const { cancel } = textsFor(this.#locale).common;
    return this.#confirm(this.#copy.restart, [cancel, this.#copy.restartButton]);
  }

  async showBlocked(): Promise<void> {
    await this.#show({ kind: "info", message: this.#copy.blocked, buttons: ["OK"] });
  }

  async showFailed(error: unknown): Promise<void> {
    const detail = failureDetail(error);
    await this.#show({ kind: "warning", message: this.#copy.failed, detail, buttons: ["OK"] });
  }

  /**
   * Lets the operator choose the source folder, which gives the program access to it. Resolves to null if the
   * operator cancels.
   */
  chooseFolder(startPath: string): Promise<string | null> {
    return this.#dialogs.openFile({
      title: this.#copy.grant,
      startPath,
      buttonLabel: this.#importLabel,
      foldersOnly: true,
      // The folder is inside one that macOS hides.
      showsHiddenFiles: true,
    });
  }

  get #importLabel(): string {
    return this.#copy.menu.replace(/…$/, "");
  }

  /** Return and Escape both decline. */
  async #confirm(message: string, buttons: readonly [decline: string, accept: string]): Promise<boolean> {
    const { detail } = this.#copy;
    const box = { message, detail, buttons, defaultButton: 0, cancelButton: 0 };
    return (await this.#show({ kind: "question", ...box })) === 1;
  }

  #show(box: Omit<MessageBoxOptions, "title">): Promise<number> {
    return this.#dialogs.messageBox({ title: DODAZEZEV_WINDOW_TITLE, ...box });
  }
}

/** Only shows the import's own codes, because a system error may name private folders. */
function failureDetail(error: unknown): string {
  return error instanceof ProfileMigrationError ? error.message : "PROFILE_MIGRATION_UNAVAILABLE";
}
