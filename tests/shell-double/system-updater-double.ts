import type { SystemUpdater, SystemUpdaterEvents } from "../../src/shell/contract";
import { TypedEmitter } from "../../src/shell/typed-emitter";

/** Downloads the offered update, and then quits the program like the system's updater. */
export class SystemUpdaterDouble extends TypedEmitter<SystemUpdaterEvents> implements SystemUpdater {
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
    this.onCheck().catch(() => this.emit("failed", undefined));
  }

  async fetchUpdate(): Promise<void> {
    const feed = await fetch(this.feedUrl);
    const { url } = (await feed.json()) as { url: string };
    this.staged.push(new Uint8Array(await (await fetch(url)).arrayBuffer()));
    this.emit("staged", undefined);
  }

  quitAndInstall(): void {
    this.#quit();
  }
}
