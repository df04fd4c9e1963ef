import {
  MAX_UPDATE_FEED_BYTES,
  parseSignedUpdateFeedBytes,
  type SignedUpdateFeed,
  type UpdateFeedOptions,
  type UpdateRelease,
  verifySignedUpdateFeed,
} from "@lanternquill/updates/update-feed";
import { UPDATE_FEED_URL, type UpdateTarget } from "@lanternquill/updates/update-target";
import { guardedRequest, mediaType } from "./guarded-request";
import { saveReleaseArchive } from "./release-archive";

export type UpdateServiceOptions = {
  /** Folder for downloaded archives. */
  readonly rootDir: string;
  readonly currentVersion: string;
  /** Public keys as PEM texts, by key id. */
  readonly trustSet: Readonly<Record<string, string>>;
  /** Whether the program must not be changed now, because a show is live, an output is open, … */
  readonly isLive: () => boolean;
  readonly fetchFn?: typeof fetch;
  /** ms since 1970 */
  readonly now?: () => number;
  /** The type of computer that the releases are for. Defaults to this one. */
  readonly target?: UpdateTarget;
};

/** Downloads the update feed and its releases. Only trusts data with a valid signature. */
export class UpdateService {
  readonly #options: UpdateServiceOptions;

  constructor(options: UpdateServiceOptions) {
    this.#options = options;
  }

  async requestFeed(): Promise<SignedUpdateFeed> {
    const url = this.#options.target?.feedUrl ?? UPDATE_FEED_URL;
    if (!url) throw new Error("update_target_unsupported");
    return guardedRequest(url, this.#request(), async (reply) => {
      if (mediaType(reply) !== "application/json") throw new Error("feed_media_type");
      const bytes = await reply.readBytes(MAX_UPDATE_FEED_BYTES);
      return parseSignedUpdateFeedBytes(bytes, this.#feedOptions());
    });
  }

  /** Downloads and verifies an archive. Resolves to its path. */
  async requestArchive(release: UpdateRelease): Promise<string> {
    const { rootDir, target, isLive } = this.#options;
    const request = { ...this.#request(), isLongTransfer: true };
    return guardedRequest(release.archive.url, request, (reply) =>
      saveReleaseArchive(reply, release, { folder: rootDir, target, isBlocked: isLive }),
    );
  }

  /** Checks a feed again, because it may have expired since it was downloaded. */
  verifyAgain(feed: SignedUpdateFeed | null): void {
    verifySignedUpdateFeed(feed, this.#feedOptions());
  }

  #request() {
    const { fetchFn = fetch, isLive } = this.#options;
    return { fetch: fetchFn, isBlocked: isLive };
  }

  #feedOptions(): UpdateFeedOptions {
    const { trustSet, currentVersion, now = Date.now, target } = this.#options;
    return { trustSet, currentVersion, now: now(), ...(target && { target }) };
  }
}
