import path from "node:path";
import { qlabLinkFolderMessage, qlabPageCopy } from "../../common/texts/qlab-page-copy";
import type { Dialogs } from "../../shell/contract";
import type { ReadAccess } from "./native-drag/stages/resolve-stages";

interface ChosenFilesOptions {
  readonly dialogs: Pick<Dialogs, "openBookmarkedFile" | "startAccess">;
  readonly homeFolder: string;
  readonly locale: () => string;
}

/** The App Store edition reads only what the operator has chosen in a dialog: here, what it shares with QLab. */
export class ChosenFiles {
  readonly #options: ChosenFilesOptions;
  /** By the path of a workspace. They last as long as the program runs. */
  readonly #bookmarks = new Map<string, string>();

  constructor(options: ChosenFilesOptions) {
    this.#options = options;
  }

  /** The folder in which QLab finds the launch token. Null when there was no choice. */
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

  /** Lets the program read a saved workspace. `isAllowed` is asked again after each wait. */
  async openWorkspace(workspacePath: string, isAllowed: () => boolean): Promise<ReadAccess | null> {
    if (!isAllowed()) return null;
    const bookmark = this.#bookmarks.get(workspacePath) ?? (await this.#chooseWorkspace(workspacePath));
    if (bookmark === null || !isAllowed()) return null;
    this.#bookmarks.set(workspacePath, bookmark);
    try {
      return { workspacePath, release: this.#options.dialogs.startAccess(bookmark) };
    } catch {
      this.#bookmarks.delete(workspacePath);
      return null;
    }
  }

  async #chooseWorkspace(workspacePath: string): Promise<string | null> {
    const { dialogs, locale } = this.#options;
    const title = qlabPageCopy(locale()).workspace;
    const filters = [{ name: title, extensions: ["qlab5"] }];
    const chosen = await dialogs.openBookmarkedFile({ title, startPath: workspacePath, filters });
    // Another workspace has other Stages.
    return chosen && path.resolve(chosen.path) === workspacePath ? chosen.bookmark : null;
  }
}
