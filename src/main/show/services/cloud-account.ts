/*
 * Tells the show who is signed in to the cloud and how that login is kept; the idle version is
 * permanently signed out, so its email and identity are null.
 */
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";

export interface CloudAccount {
  snapshot(): {
    readonly status: DodazezevSnapshot["cloudStatus"];
    readonly persistence: DodazezevSnapshot["cloudPersistence"];
    readonly restoreFailure?: DodazezevSnapshot["cloudAuthRestoreFailure"] | undefined;
  };
  accountEmail(): string | null;
  /** Identifies the account within the program. Never sent to a window. */
  accountIdentity(): string | null;
}

export const idleCloudAccount: CloudAccount = {
  snapshot: () => ({ status: "signed_out", persistence: "none" }),
  accountEmail: () => null,
  accountIdentity: () => null,
};
