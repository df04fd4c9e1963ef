import { existsSync } from "node:fs";
import path from "node:path";
import type { Dialogs, FileDialogOptions, MessageBoxOptions, OpenDialogOptions } from "./contract";
import { runProgram } from "./outside-programs";
import { isUtf8Locale, utf8Locale } from "./utf8-locale";

const ICONS: Readonly<Record<MessageBoxOptions["kind"], string>> = {
  info: "dialog-information",
  warning: "dialog-warning",
  error: "dialog-error",
  question: "dialog-question",
};

const NO_BOOKMARKS = "Programs here may read all files of their user, so there are no bookmarks.";

/** Shows the desktop's own dialogs, which need no window of the program. */
export class DesktopDialogs implements Dialogs {
  readonly #onShown: (processId: number) => void;
  #isChoosingFile = false;

  /** `onShown` receives the process id of each dialog, to keep it above the program's window. */
  constructor(onShown: (processId: number) => void) {
    this.#onShown = onShown;
  }

  async errorBox(title: string, text: string): Promise<void> {
    // Also printed for users who started the program in a terminal, or when no dialog can be shown.
    console.error(`${title}\n${text}`);
    await this.#zenity(["--error", "--no-markup", `--title=${title}`, `--text=${text}`]).catch(
      () => undefined,
    );
  }

  async messageBox(options: MessageBoxOptions): Promise<number> {
    const { kind, title, message, detail, buttons, cancelButton, signal } = options;
    const text = detail ? `${message}\n\n${detail}` : message;
    const parameters = [
      "--question",
      "--switch",
      "--no-markup",
      `--icon-name=${ICONS[kind]}`,
      `--title=${title}`,
      `--text=${text}`,
      ...buttons.map((label) => `--extra-button=${label}`),
    ];
    const { output } = await this.#zenity(parameters, signal);
    const pressed = buttons.indexOf(output.trim());
    return pressed === -1 ? (cancelButton ?? buttons.length - 1) : pressed;
  }

  async saveFile(options: FileDialogOptions): Promise<string | null> {
    const chosen = await this.#chooseFile(options, ["--save", "--confirm-overwrite"]);
    const extensions = options.filters?.flatMap((filter) => filter.extensions) ?? [];
    if (chosen === null || !extensions[0] || extensions.includes("*")) return chosen;
    if (extensions.includes(path.extname(chosen).slice(1).toLowerCase())) return chosen;
    // Without the extension, the file would not be listed when the user wants to open it.
    const complete = `${chosen}.${extensions[0]}`;
    // The user hasn't confirmed replacing the file with the extension, so the dialog is shown again.
    return existsSync(complete) ? this.saveFile({ ...options, startPath: complete }) : complete;
  }

  openFile(options: OpenDialogOptions): Promise<string | null> {
    return this.#chooseFile(options, options.foldersOnly ? ["--directory"] : []);
  }

  openBookmarkedFile(): Promise<never> {
    return Promise.reject(new Error(NO_BOOKMARKS));
  }

  startAccess(): never {
    throw new Error(NO_BOOKMARKS);
  }

  async #chooseFile(options: FileDialogOptions, mode: readonly string[]): Promise<string | null> {
    // The second click of a double click must not open another dialog.
    if (this.#isChoosingFile) return null;
    this.#isChoosingFile = true;
    const { startPath, filters = [] } = options;
    // Without a title, the dialog would show the name of the dialog program.
    const title = options.title ?? filters[0]?.name;
    const { status, output, errors } = await this.#zenity([
      "--file-selection",
      ...mode,
      ...(title ? [`--title=${title}`] : []),
      ...(startPath ? [`--filename=${startPath}`] : []),
      ...filters.map(({ name, extensions }) => {
        const patterns = extensions.map((extension) => (extension === "*" ? "*" : `*.${extension}`));
        return `--file-filter=${name} | ${patterns.join(" ")}`;
      }),
    ]).finally(() => {
      this.#isChoosingFile = false;
    });
    const chosen = output.replace(/\n$/, "");
    if (status === 0 && chosen !== "") return chosen;
    // The user cancelled.
    if (status === 1) return null;
    throw new Error(errors.trim() || "The file dialog could not be shown.");
  }

  async #zenity(parameters: readonly string[], signal?: AbortSignal) {
    // Newer systems show English texts in the replaced locale, so it is only replaced if necessary.
    const locale = (await isUtf8Locale()) ? {} : utf8Locale();
    // As a native Wayland window, the dialog could not be kept above the program's window.
    return runProgram("zenity", parameters, {
      onStarted: this.#onShown,
      environment: { GDK_BACKEND: "x11", ...locale },
      signal,
    });
  }
}
