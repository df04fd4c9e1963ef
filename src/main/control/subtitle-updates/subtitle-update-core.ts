import type { DodazezevActionResult } from "../../../common/contract/action-result";
import type { CloudPackages } from "../../../common/contract/cloud-packages";
import type { ContentUpdateNotice } from "../../show/services/phone-texts";
import type { ConnectedControlLease } from "../client/lease-records";
import type { ReceiptFile } from "./receipt-file";
import type { SubtitleAttempt } from "./subtitle-receipt";
import type { SubtitleRequest } from "./subtitle-transport";
import { SubtitleUpdateError } from "./subtitle-update-error";

/** The right to bring corrected texts to the phones of a show. */
export interface SubtitleAccess {
  readonly lease: ConnectedControlLease;
  readonly jobId: string;
}

export interface SubtitleUpdateOptions {
  readonly receipt: ReceiptFile;
  /** Null while the phones are not connected, or the lease does not grant it. */
  readonly access: () => SubtitleAccess | null;
  /** The texts may change now: the audience would not notice. */
  readonly safe: () => boolean;
  /** Of the show that is open. */
  readonly activeRevision: () => string | null;
  readonly activeScope: () => string | null;
  readonly request: SubtitleRequest;
  /** Brings the corrected texts to this computer. */
  readonly stage: (update: ContentUpdateNotice) => Promise<DodazezevActionResult>;
  /** Keeps them on the disk. Gives their revision. */
  readonly candidateRevision: (update: ContentUpdateNotice) => Promise<string | null>;
  /** Puts them from the disk into the open show. */
  readonly install: (update: ContentUpdateNotice, packageRevision: string) => Promise<DodazezevActionResult>;
  /** Forgets them: no phone shows them, and none will. */
  readonly withdraw: (update: ContentUpdateNotice) => void;
  /** Brings the phones in step with the stage. */
  readonly finish: (update: ContentUpdateNotice) => Promise<boolean>;
  readonly changed: () => void;
  /** How long the operator has to wait for an attempt at most. */
  readonly pauseLimitMs?: number;
  /** Until the next check. With no failures: until it is asked again whether a correction waits. */
  readonly checkDelayMs?: (failures: number | null) => number;
}

type OperatorUpdate = NonNullable<CloudPackages["operatorUpdate"]>;

type SubtitleUpdateState = Omit<OperatorUpdate, "enabled" | "canApply">;

const NOTHING_KNOWN: SubtitleUpdateState = {
  pending: null,
  applying: false,
  progress: null,
  error: null,
  checkError: null,
  outcome: null,
};

const PAUSE_LIMIT_MS = 30_000;

/** What is known of the correction that waits, and of the attempt to apply it. */
export class SubtitleUpdateCore {
  #state = NOTHING_KNOWN;
  /** As it stands in the receipt, or is about to. */
  attempt: SubtitleAttempt | null = null;
  /** In a row, while an attempt was to be finished. */
  failures = 0;
  /** Show and deployment of the last check. */
  scopeKey: string | null = null;
  #pauseEnd: NodeJS.Timeout | undefined;
  #isPauseOver = false;

  constructor(readonly options: SubtitleUpdateOptions) {}

  get state(): SubtitleUpdateState {
    return this.#state;
  }

  /** The operator waits for the attempt. One that cannot be finished for long must not hold up a running show. */
  get pausesShow(): boolean {
    return this.#state.applying && !this.#isPauseOver;
  }

  change(changes: Partial<SubtitleUpdateState>): void {
    this.#state = { ...this.#state, ...changes };
    if (!this.#state.applying) this.#endPause();
    else if (!this.#pauseEnd) this.#beginPause();
    this.options.changed();
  }

  async save(attempt: SubtitleAttempt): Promise<void> {
    this.attempt = attempt;
    await this.options.receipt.save(attempt);
  }

  /** The attempt has come to its end, or is not this station's business any more. */
  async close(changes: Partial<SubtitleUpdateState>): Promise<void> {
    await this.options.receipt.clear();
    this.attempt = null;
    this.failures = 0;
    this.change({ applying: false, progress: null, error: null, ...changes });
  }

  /** The access with which the attempt can go on, if there is one. */
  recoveryAccess({ scope, generation }: SubtitleAttempt): SubtitleAccess | null {
    const access = this.options.access();
    const lease = access?.lease;
    return lease?.scope === scope && lease.lease.deploymentGeneration === generation ? access : null;
  }

  accessFor(attempt: SubtitleAttempt): SubtitleAccess {
    const access = this.recoveryAccess(attempt);
    if (!access) throw new SubtitleUpdateError("access_lost");
    return access;
  }

  isSameOwner({ owner }: SubtitleAttempt): boolean {
    const lease = this.options.access()?.lease.lease;
    return owner !== null && lease?.generation === owner.generation && lease.leaseId === owner.leaseId;
  }

  #beginPause(): void {
    const { pauseLimitMs = PAUSE_LIMIT_MS } = this.options;
    this.#pauseEnd = setTimeout(() => {
      this.#isPauseOver = true;
      this.options.changed();
    }, pauseLimitMs).unref();
  }

  #endPause(): void {
    clearTimeout(this.#pauseEnd);
    this.#pauseEnd = undefined;
    this.#isPauseOver = false;
  }
}

export function scopeKeyOf({ lease }: SubtitleAccess): string {
  return `${lease.scope}:${lease.lease.deploymentGeneration}`;
}
