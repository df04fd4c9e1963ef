import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import type { CloudAuthSession, StoredCloudCredential } from "../client/identity-exchange";

export interface AccountState {
  readonly status: DodazezevSnapshot["cloudStatus"];
  /** Where the credential in use would survive a restart, if anywhere. */
  readonly persistence: DodazezevSnapshot["cloudPersistence"];
  readonly restoreFailure: DodazezevSnapshot["cloudAuthRestoreFailure"];
  readonly session: CloudAuthSession | null;
  /** Every new session is made of it. */
  readonly storedCredential: StoredCloudCredential | null;
  /** Shown to the operator; nothing hangs on it. */
  readonly accountEmail: string | null;
  /** The API wants nothing more of this credential: no token is handed out until somebody signs in. */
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
 * Who is signed in. Each sign-in, cancel and sign-out begins a new generation: work that began in an older one
 * may end, but changes nothing any more.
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

/** After a sign-in or a refresh. */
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
