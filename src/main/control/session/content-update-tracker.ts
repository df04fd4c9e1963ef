import { positiveCounter } from "@lanternquill/runtime-client/control/operator-lease";
import { type ContentUpdateNotice, isSameContentUpdate } from "../../show/services/phone-script";
import type { ConnectedControlEvent } from "../protocol/control-event";
import type { HeldLease } from "./held-lease";

/** Content revisions of the script: the one on the stage, and a newer one in the cloud. */
export class ConnectedContentUpdateTracker {
  #pending: ContentUpdateNotice | null = null;
  #applied: number | null = null;
  #isStageRefused = false;

  /** Null until a correction is applied under this lease. */
  get applied(): number | null {
    return this.#applied;
  }

  get pending(): ContentUpdateNotice | null {
    return this.#pending;
  }

  /** The pending correction, if the phones stay dark until the stage shows it. */
  get required(): ContentUpdateNotice | null {
    return this.#isStageRefused ? this.#pending : null;
  }

  reset(): void {
    this.#pending = null;
    this.#applied = null;
    this.#isStageRefused = false;
  }

  get isStageRefused(): boolean {
    return this.#isStageRefused;
  }

  /** The phones don't go back to the revision on the stage. Another computer has shown them a newer one. */
  refuseStage(): void {
    this.#isStageRefused = true;
  }

  markApplied(contentRevision: number): void {
    this.#applied = Math.max(contentRevision, this.#applied ?? 0);
    this.#isStageRefused = false;
    if (this.#pending && this.#pending.contentRevision <= this.#applied) this.#pending = null;
  }

  withdraw(update: ContentUpdateNotice): void {
    if (this.#pending && isSameContentUpdate(this.#pending, update)) this.#pending = null;
  }

  /** Returns true if the revision is newer than all known ones. */
  record(
    { lease: { lease } }: HeldLease,
    update: Omit<ContentUpdateNotice, "deploymentGeneration">,
  ): boolean {
    const { deploymentGeneration, contentRevision = 0 } = lease;
    const newest = Math.max(contentRevision, this.#applied ?? 0, this.#pending?.contentRevision ?? 0);
    if (!deploymentGeneration || update.contentRevision <= newest) return false;
    this.#pending = { ...update, deploymentGeneration };
    return true;
  }
}

/** Reads the correction that an event of protocol 2 announces. Null if it announces none. */
export function readContentUpdate(
  { type, payload }: ConnectedControlEvent,
  { show: { jobId }, lease }: HeldLease,
): Omit<ContentUpdateNotice, "deploymentGeneration"> | null {
  if (type !== "runtime_subtitles_updated" || lease.lease.controlProtocol !== 2) return null;
  const { updatedAt, version, contentRevision } = payload ?? {};
  // Either key may contain the revision. If both do, they must be equal.
  const [revision, sameRevision = revision] = [contentRevision, version].filter(positiveCounter);
  if (typeof updatedAt !== "string" || revision === undefined || revision !== sameRevision) return null;
  return { jobId, updatedAt, contentRevision: revision };
}
