import type { SystemUpdater, SystemUpdaterNotices } from "../../src/shell/contract";
import { NoticeBoard } from "../../src/shell/notice-board";

/** Downloads the offered update, and then quits the program like the system's updater. */
export class SystemUpdaterDouble extends NoticeBoard<SystemUpdaterNotices> implements SystemUpdater {
  feedUrl = "";
  /** Downloaded archives. */
  readonly staged: Uint8Array[] = [];
  /** Called by `checkForUpdates`. Tests replace it to simulate faults. */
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
