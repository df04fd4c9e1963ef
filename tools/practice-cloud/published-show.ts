import { createHash, randomUUID } from "node:crypto";
import { makeShowPackage, type ShowDescription } from "../sample-show/make-show-package";
import type { SigningKey } from "../sample-show/signing-key";

/** New words for one cue, by language. */
export interface TextCorrection {
  readonly cueIndex: number;
  readonly texts: Readonly<Record<string, string>>;
}

/** A correction that waits for the operator, and where it is on its way to the phones. */
export interface PendingEdit {
  readonly id: string;
  /** The revision of the texts that it replaces. */
  readonly expectedVersion: number;
  readonly correction: TextCorrection;
  /** Staged: the list and the download give the new texts already, but the phones show the old ones. */
  readonly stage: "proposed" | "staged" | "activated";
}

/** One deployment of a show, as the service keeps it. */
export class PublishedShow {
  /** Null as long as none was set for the deployment. */
  password: string | null;
  readonly deploymentGeneration = 1;
  /** The revisions of the texts, the first being 1. */
  readonly #contents: ShowDescription[];
  #edit: PendingEdit | null = null;
  #archive: { readonly content: ShowDescription; readonly bytes: Uint8Array } | null = null;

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

  /** Of what the list and the download give out. */
  get contentRevision(): number {
    return this.#contents.length;
  }

  get newest(): ShowDescription {
    return this.contentOf(this.contentRevision);
  }

  get edit(): PendingEdit | null {
    return this.#edit;
  }

  contentOf(contentRevision: number): ShowDescription {
    const content = this.#contents[contentRevision - 1];
    if (!content) throw new Error(`The show has no revision ${contentRevision}.`);
    return content;
  }

  /** Null for a package that this show never had. */
  revisionOf(packageId: string, sourceRevisionId: string): number | null {
    const index = this.#contents.findIndex(
      (content) => content.packageId === packageId && content.source.revisionId === sourceRevisionId,
    );
    return index === -1 ? null : index + 1;
  }

  /** The signed package of the newest texts. */
  archive(): Uint8Array {
    const content = this.newest;
    if (this.#archive?.content !== content) {
      this.#archive = { content, bytes: makeShowPackage(content, this.signingKey) };
    }
    return this.#archive.bytes;
  }

  /** A correction that is staged at that moment is dropped. */
  correct(correction: TextCorrection): void {
    const isStaged = this.#edit?.stage === "staged";
    if (isStaged) this.#edit = null;
    this.#correct(this.contentOf(this.contentRevision - (isStaged ? 1 : 0)), correction);
  }

  #correct({ lines }: ShowDescription, { cueIndex, texts }: TextCorrection): void {
    const corrected = lines.map((line, index) =>
      index === cueIndex ? { ...line, texts: { ...line.texts, ...texts } } : line,
    );
    this.revise(corrected);
  }

  /** Adds a revision of the texts. Lines may have come and gone. */
  revise(lines: ShowDescription["lines"]): void {
    const { source, ...rest } = this.newest;
    const revisionId = createHash("sha256")
      .update(`${source.revisionId} ${JSON.stringify(lines)}`)
      .digest("hex");
    this.#contents.push({ ...rest, packageId: randomUUID(), source: { ...source, revisionId }, lines });
  }

  /** Leaves it to the operator when a correction reaches the phones. */
  propose(correction: TextCorrection): PendingEdit {
    this.#edit = {
      id: randomUUID(),
      expectedVersion: this.contentRevision,
      correction,
      stage: "proposed",
    };
    return this.#edit;
  }

  stageEdit(): void {
    if (this.#edit?.stage !== "proposed") return;
    this.#correct(this.newest, this.#edit.correction);
    this.#edit = { ...this.#edit, stage: "staged" };
  }

  unstageEdit(): void {
    if (this.#edit?.stage !== "staged") return;
    this.#contents.pop();
    this.#edit = { ...this.#edit, stage: "proposed" };
  }

  activateEdit(): void {
    if (this.#edit?.stage === "staged") this.#edit = { ...this.#edit, stage: "activated" };
  }
}
