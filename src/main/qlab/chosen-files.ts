import path from "node:path";
import { qlabLinkFolderMessage, qlabPageCopy } from "../../common/texts/qlab-page-copy";
import type { Dialogs } from "../../shell/contract";
import type { ReadAccess } from "./native-drag/stages/resolve-stages";

interface ChosenFilesOptions {
  readonly dialogs: Pick<Dialogs, "openBookmarkedFile" | "startAccess">;
  readonly homeFolder: string;
  readonly locale: () => string;
}

/**
 * The App Store edition may only read files that the operator has chosen in a dialog. This class asks for those that
 * it shares with QLab.
 */
export class ChosenFiles {
  readonly #options: ChosenFilesOptions;
  /** Permissions by the path of the workspace. They are valid until the program quits. */
  readonly #bookmarks = new Map<string, string>();

  constructor(options: ChosenFilesOptions) {
    this.#options = options;
  }

  /** Asks for the folder in which QLab will find the launch token. Null when the operator cancels. */
  async chooseLinkParent(): Promise<{ readonly parentPath: string; readonly bookmark: string } | null> {
    const { dialogs, homeFolder, locale } = this.#options;
    const chosen = await dialogs.openBookmarkedFile({
      title: qlabPageCopy(locale()).title,
      message: qlabLinkFolderMessage(locale()),
      startPath: path.join(homeFolder, "Public"),
      foldersOnly: true,
    });
    return chosen && { parentPath: chosen.path, bookmark: chosen.bookmark };
  }

  /** Gets permission to read a saved workspace. `isAllowed` is checked again after each await. */
  async openWorkspace(workspacePath: string, isAllowed: () => boolean): Promise<ReadAccess | null> {
    if (!isAllowed()) return null;
    const bookmark = this.#bookmarks.get(workspacePath) ?? (await this.#chooseWorkspace(workspacePath));
    if (bookmark === null || !isAllowed()) return null;
    this.#bookmarks.set(workspacePath, bookmark);
    try {
      return { workspacePath, release: this.#options.dialogs.startAccess(bookmark) };
    } catch {
      // The permission has expired. The next call asks for the file again.
      this.#bookmarks.delete(workspacePath);
      return null;
    }
  }

  async #chooseWorkspace(workspacePath: string): Promise<string | null> {
    const { dialogs, locale } = this.#options;
    const title = qlabPageCopy(locale()).workspace;
    const filters = [{ name: title, extensions: ["qlab5"] }];
    const chosen = await dialogs.openBookmarkedFile({ title, startPath: workspacePath, filters });
    // The operator may have chosen another file, whose Stages would be the wrong ones.
    return chosen && path.resolve(chosen.path) === workspacePath ? chosen.bookmark : null;
  }
}
