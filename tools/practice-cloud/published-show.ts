import { createHash, randomUUID } from "node:crypto";
import { makeShowPackage, type ShowDescription } from "../sample-show/make-show-package";
import type { SigningKey } from "../sample-show/signing-key";

/** New text of one cue, by language. */
export interface TextCorrection {
  readonly cueIndex: number;
  readonly texts: Readonly<Record<string, string>>;
}

/** A correction that needs the operator's approval, with its progress. */
export interface PendingEdit {
  readonly id: string;
  /** Revision of the script that it corrects. */
  readonly expectedVersion: number;
  readonly correction: TextCorrection;
  /**
   * "staged" means that the show list and new downloads already contain the corrected script, while the phones still
   * show the old one.
   */
  readonly stage: "proposed" | "staged" | "activated";
}

/** One deployment of a show in the service. */
export class PublishedShow {
  /** Null if the deployment has no password. */
  password: string | null;
  readonly deploymentGeneration = 1;
  /**
   * Whether each control target applies or cancels an approved correction only when it is asked itself. Otherwise, all
   * follow as soon as one has applied or cancelled it.
   */
  areTargetsIndependent = false;
  /** All revisions of the script, starting with revision 1. */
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

  /** Revision that the show list and downloads contain. */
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

  /** Returns null for a package that doesn't belong to this show. */
  revisionOf(packageId: string, sourceRevisionId: string): number | null {
    const index = this.#contents.findIndex(
      (content) => content.packageId === packageId && content.source.revisionId === sourceRevisionId,
    );
    return index === -1 ? null : index + 1;
  }

  /** Returns the signed package of the newest revision. */
  archive(): Uint8Array {
    const content = this.newest;
    if (this.#archive?.content !== content) {
      this.#archive = { content, bytes: makeShowPackage(content, this.signingKey) };
    }
    return this.#archive.bytes;
  }

  /** Publishes a corrected script. Replaces a correction that is staged at the moment. */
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

  /** Adds a revision of the script, which may have more or fewer lines. */
  revise(lines: ShowDescription["lines"]): void {
    const { source, ...rest } = this.newest;
    const revisionId = createHash("sha256")
      .update(`${source.revisionId} ${JSON.stringify(lines)}`)
      .digest("hex");
    this.#contents.push({ ...rest, packageId: randomUUID(), source: { ...source, revisionId }, lines });
  }

  /** Adds a correction that only reaches the phones after the operator has approved it. */
  propose(correction: TextCorrection): PendingEdit {
    this.#edit = {
      id: randomUUID(),
      expectedVersion: this.contentRevision,
      correction,
      stage: "proposed",
    };
    return this.#edit;
  }

  /** The author takes back a correction that the operator hasn't approved. */
  withdrawEdit(): void {
    if (this.#edit?.stage === "proposed") this.#edit = null;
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
