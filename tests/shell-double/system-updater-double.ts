import type { SystemUpdater, SystemUpdaterNotices } from "../../src/shell/contract";
import { NoticeBoard } from "../../src/shell/notice-board";

/** Really fetches what it is offered, and then quits the program as the system's updater does. */
export class SystemUpdaterDouble extends NoticeBoard<SystemUpdaterNotices> implements SystemUpdater {
  feedUrl = "";
  /** The archives that it fetched. */
  readonly staged: Uint8Array[] = [];
  /** A test may put another behaviour in the place of the right one. */
  onCheck: () => Promise<void> = () => this.fetchUpdate();
  readonly #quit: () => void;

  constructor(quit: () => void) {
    super();
    this.#quit = quit;
  }

  setFeedUrl(url: string): void {
    this.feedUrl = url;
  }

  checkForUpdates(): void {
    this.onCheck().catch(() => this.tell("failed", undefined));
  }

  async fetchUpdate(): Promise<void> {
    const feed = await fetch(this.feedUrl);
    const { url } = (await feed.json()) as { url: string };
    this.staged.push(new Uint8Array(await (await fetch(url)).arrayBuffer()));
    this.tell("staged", undefined);
  }

  quitAndInstall(): void {
    this.#quit();
  }
}
