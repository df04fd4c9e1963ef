import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import type { UpdateKind } from "../../../common/contract/requests/update-requests";

/** One release that the operator is asked about. */
export type UpdateOffer = {
  readonly kind: UpdateKind;
  readonly candidateId: string;
  readonly version: string;
};

type Situation = Pick<DodazezevSnapshot, "phase" | "projection" | "update">;

/** The program may neither be replaced now nor ask whether it may be. */
export function areUpdatesBlocked({ phase, projection, update }: Situation): boolean {
  return phase === "live" || projection.open || ["blocked_live", "restart_required"].includes(update.status);
}

/** What there is to offer of a kind, null when there is nothing or it could not be installed now. */
export function findOffer(snapshot: Situation, kind: UpdateKind): UpdateOffer | null {
  const { update } = snapshot;
  if (!update.canInstall || areUpdatesBlocked(snapshot)) return null;
  const isRollback = kind === "previous";
  const candidateId = isRollback ? update.rollbackCandidateId : update.candidateId;
  const version = isRollback ? update.rollbackVersion : update.availableVersion;
  return candidateId !== null && version !== null ? { kind, candidateId, version } : null;
}

/** Whether the question still stands: another release needs another answer. */
export function isStillOffered(snapshot: Situation, { kind, candidateId }: UpdateOffer): boolean {
  const { update } = snapshot;
  const candidate = kind === "previous" ? update.rollbackCandidateId : update.candidateId;
  return update.canInstall && !areUpdatesBlocked(snapshot) && candidate === candidateId;
}

/** Where the program can't install, a download alone is no installation. */
export function isInstallingUpdate({ canInstall, status }: DodazezevSnapshot["update"]): boolean {
  return canInstall && (status === "downloading" || status === "installing");
}
