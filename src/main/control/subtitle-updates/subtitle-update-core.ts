import type { DodazezevActionResult } from "../../../common/contract/action-result";
import type { CloudPackages } from "../../../common/contract/cloud-packages";
import type { ContentUpdateNotice } from "../../show/services/phone-script";
import type { SubtitleAccess } from "../protocol/subtitle-access";
import type { ReceiptFile } from "./receipt-file";
import type { SubtitleAttempt } from "./subtitle-receipt";
import type { SubtitleRequest } from "./subtitle-transport";
import { SubtitleUpdateError } from "./subtitle-update-error";

export interface SubtitleUpdateOptions {
  readonly receipt: ReceiptFile;
  /** Null while the phones are not connected, or the lease does not grant it. */
  readonly access: () => SubtitleAccess | null;
  /** Whether the script can change now without the audience noticing. */
  readonly safe: () => boolean;
  /** Package revision of the open show. */
  readonly activeRevision: () => string | null;
  readonly activeScope: () => string | null;
  readonly request: SubtitleRequest;
  /** Downloads the corrected script. */
  readonly stage: (update: ContentUpdateNotice) => Promise<DodazezevActionResult>;
  /** Saves it on this computer. Returns its package revision. */
  readonly candidateRevision: (update: ContentUpdateNotice) => Promise<string | null>;
  /** Resolves when the script on the stage isn't being replaced any more. */
  readonly whenActivated: () => Promise<void>;
  /** Replaces the open show's script with the saved one. */
  readonly install: (update: ContentUpdateNotice, packageRevision: string) => Promise<DodazezevActionResult>;
  /** Discards the corrected script, which no phone will show. */
  readonly withdraw: (update: ContentUpdateNotice) => void;
  /** Discards all scripts after this revision, because the cloud cancels them. */
  readonly withdrawNewer: (update: ContentUpdateNotice) => void;
  /** Downloads this revision, or a newer published one, unless the stage has it. */
  readonly offerAgain: (update: ContentUpdateNotice) => void;
  /** Brings the phones in step with the stage. */
  readonly finish: (update: ContentUpdateNotice) => Promise<boolean>;
  readonly changed: () => void;
  /** Delay until the next check. `failures` is null if no attempt is to be finished. */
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

/** State of the pending correction, and of the attempt to apply it. */
export class SubtitleUpdateCore {
  #state = NOTHING_KNOWN;
  /** The attempt that is saved in the receipt, or is about to be. */
  attempt: SubtitleAttempt | null = null;
  /** Failures in a row to finish the attempt. */
  failures = 0;
  /** Show and deployment of the last check. */
  scopeKey: string | null = null;

  constructor(readonly options: SubtitleUpdateOptions) {}

  get state(): SubtitleUpdateState {
    return this.#state;
  }

  change(changes: Partial<SubtitleUpdateState>): void {
    this.#state = { ...this.#state, ...changes };
    this.options.changed();
  }

  async save(attempt: SubtitleAttempt): Promise<void> {
    this.attempt = attempt;
    await this.options.receipt.save(attempt);
  }

  /** Ends the attempt. */
  async close(changes: Partial<SubtitleUpdateState>): Promise<void> {
    await this.options.receipt.clear();
    this.attempt = null;
    this.failures = 0;
    this.change({ applying: false, progress: null, error: null, ...changes });
  }

  /** Null if the phones are disconnected, or follow another show or deployment. */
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

  /**
   * Whether the phones' script can change without the audience noticing. Phones refuse a script on the stage that they
   * don't have, and are dark until they get it.
   */
  isSafe({ isOnStage }: { readonly isOnStage: boolean }): boolean {
    return this.options.safe() || (isOnStage && this.options.access()?.arePhonesDark === true);
  }

  isSameOwner({ owner }: SubtitleAttempt): boolean {
    const lease = this.options.access()?.lease.lease;
    return owner !== null && lease?.generation === owner.generation && lease.leaseId === owner.leaseId;
  }
}

export function scopeKeyOf({ lease }: SubtitleAccess): string {
  return `${lease.scope}:${lease.lease.deploymentGeneration}`;
}
