import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import type { CloudAuthSession, StoredCloudCredential } from "../client/identity-exchange";

export interface AccountState {
  readonly status: DodazezevSnapshot["cloudStatus"];
  /** Where the current credential is saved. */
  readonly persistence: DodazezevSnapshot["cloudPersistence"];
  readonly restoreFailure: DodazezevSnapshot["cloudAuthRestoreFailure"];
  readonly session: CloudAuthSession | null;
  /** Needed to get new id tokens. */
  readonly storedCredential: StoredCloudCredential | null;
  /** Only shown to the operator. */
  readonly accountEmail: string | null;
  /** The API has refused this credential. No token is returned until the operator signs in again. */
  readonly apiAuthenticationRequired: boolean;
}

export const NOBODY: AccountState = {
  status: "signed_out",
  persistence: "none",
  restoreFailure: null,
  session: null,
  storedCredential: null,
  accountEmail: null,
  apiAuthenticationRequired: false,
};

/**
 * The signed-in account. Each sign-in, cancellation and sign-out begins a new generation. Work that belongs to an
 * earlier one may end later, but changes nothing any more.
 */
export class Account {
  #state = NOBODY;
  #generation = 0;
  readonly #onChanged: () => void;

  constructor(onChanged: () => void) {
    this.#onChanged = onChanged;
  }

  get state(): AccountState {
    return this.#state;
  }

  get generation(): number {
    return this.#generation;
  }

  isCurrent(generation: number): boolean {
    return generation === this.#generation;
  }

  beginGeneration(): number {
    this.#generation += 1;
    return this.#generation;
  }

  change(changes: Partial<AccountState>): void {
    this.#state = { ...this.#state, ...changes };
    this.#onChanged();
  }
}

/** State after a successful sign-in or refresh. */
export function connectedAs(session: CloudAuthSession, isPersisted: boolean): Partial<AccountState> {
  return {
    status: "connected",
    persistence: isPersisted ? "keychain" : "memory_only",
    restoreFailure: null,
    session,
    storedCredential: toStoredCredential(session),
    accountEmail: session.accountEmail,
  };
}

export function toStoredCredential({
  refreshToken,
  apiKey,
  projectId,
  userId,
}: CloudAuthSession): StoredCloudCredential {
  return { refreshToken, apiKey, projectId, userId };
}
