import { makeShowPackage, type ShowDescription } from "../sample-show/make-show-package";
import type { SigningKey } from "../sample-show/signing-key";

/** One deployment of a show, as the service keeps it. */
export class PublishedShow {
  /** Null as long as no password was set for the deployment. */
  password: string | null;
  readonly deploymentGeneration = 1;
  /** A revision of the texts each, the first being 1. */
  readonly #contents: ShowDescription[];
  #archive: Uint8Array | null = null;

  constructor(
    description: ShowDescription,
    password: string | null,
    private readonly signingKey: SigningKey,
  ) {
    this.#contents = [description];
    this.password = password;
  }

  get scope(): string {
    const { tenantId, jobId } = this.newest.source;
    return `${tenantId}:${jobId}`;
  }

  get contentRevision(): number {
    return this.#contents.length;
  }

  /** What the list and the download give out. */
  get newest(): ShowDescription {
    return this.contentOf(this.contentRevision);
  }

  contentOf(contentRevision: number): ShowDescription {
    const content = this.#contents[contentRevision - 1];
    if (!content) throw new Error(`The show has no revision ${contentRevision}.`);
    return content;
  }

  /** The signed package of the newest texts. */
  archive(): Uint8Array {
    this.#archive ??= makeShowPackage(this.newest, this.signingKey);
    return this.#archive;
  }
}
