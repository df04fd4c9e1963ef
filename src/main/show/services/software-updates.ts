/*
 * Reports the state of software updates and whether an installation is in progress; the idle
 * version has no update to offer.
 */
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";

type Update = DodazezevSnapshot["update"];
type FieldsWithDefault = "candidateId" | "canInstall" | "rollbackCandidateId";

export interface SoftwareUpdates {
  installationBusy(): boolean;
  /** Fields that have a default in the snapshot may be missing. */
  snapshot(): Omit<Update, FieldsWithDefault> & Partial<Pick<Update, FieldsWithDefault>>;
}

export const idleSoftwareUpdates: SoftwareUpdates = {
  installationBusy: () => false,
  // Leaves out candidateId, canInstall and rollbackCandidateId, which the type permits, so the
  // reader must supply their defaults.
  snapshot: () => ({
    status: "unavailable",
    availableVersion: null,
    stagedVersion: null,
    rollbackVersion: null,
    stagedKind: null,
  }),
};
