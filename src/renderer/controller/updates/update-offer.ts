import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import type { UpdateKind } from "../../../common/contract/requests/update-requests";

/** A release that the dialog offers to install. */
export type UpdateOffer = {
  readonly kind: UpdateKind;
  readonly candidateId: string;
  readonly version: string;
};

type Situation = Pick<DodazezevSnapshot, "phase" | "projection" | "update">;

/** Whether a show or an open output forbids replacing the program, and even offering it. */
export function areUpdatesBlocked({ phase, projection, update }: Situation): boolean {
  return phase === "live" || projection.open || ["blocked_live", "restart_required"].includes(update.status);
}

/** Returns the release to offer, or null if there is none or it can't be installed now. */
export function findOffer(snapshot: Situation, kind: UpdateKind): UpdateOffer | null {
  const { update } = snapshot;
  if (!update.canInstall || areUpdatesBlocked(snapshot)) return null;
  const isRollback = kind === "previous";
  const candidateId = isRollback ? update.rollbackCandidateId : update.candidateId;
  const version = isRollback ? update.rollbackVersion : update.availableVersion;
  return candidateId !== null && version !== null ? { kind, candidateId, version } : null;
}

/** Whether the offered release is still the current one and can still be installed. */
export function isStillOffered(snapshot: Situation, { kind, candidateId }: UpdateOffer): boolean {
  const { update } = snapshot;
  const candidate = kind === "previous" ? update.rollbackCandidateId : update.candidateId;
  return update.canInstall && !areUpdatesBlocked(snapshot) && candidate === candidateId;
}

/** If the program can't install updates itself, it only downloads them. */
export function isInstallingUpdate({ canInstall, status }: DodazezevSnapshot["update"]): boolean {
  return canInstall && (status === "downloading" || status === "installing");
}
