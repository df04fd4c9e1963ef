import { setTimeout as sleep } from "node:timers/promises";
import type { CloudAuthClient } from "../client/cloud-auth-client";
import type { CloudAuthSession } from "../client/identity-exchange";
import { CloudAuthClientError } from "../cloud-auth-client-error";
import { type Account, connectedAs, toStoredCredential } from "./account";
import type { AccountCredentials } from "./account-credentials";
import { warnOfAccount } from "./account-log";
import { CloudCredentialStoreError } from "./cloud-credential-store-error";

/** A token is renewed this long before it expires, because it could otherwise expire during a request. */
const TOKEN_REFRESH_SKEW_MS = 60_000;

const MAX_RESTORE_RETRIES = 5;

interface AccountSessionOptions {
  readonly account: Account;
  readonly credentials: AccountCredentials;
  readonly client: Pick<CloudAuthClient, "refreshCredential">;
  /** In ms since 1970. */
  readonly now: () => number;
  readonly wait?: ((ms: number) => Promise<unknown>) | undefined;
}

/** Restores the account at the start of the program, and renews its id token. */
export class AccountSession {
  readonly #options: AccountSessionOptions;
  readonly #wait: (ms: number) => Promise<unknown>;
  #restoring: Promise<void> | null = null;
  #refreshing: {
    readonly generation: number;
    readonly failure: Promise<CloudAuthClientError | null>;
  } | null = null;

  constructor(options: AccountSessionOptions) {
    this.#options = options;
    this.#wait = options.wait ?? ((ms) => sleep(ms, undefined, { ref: false }));
  }

  /** The restore in progress. */
  get restoring(): Promise<void> | null {
    return this.#restoring;
  }

  /** Loads the account of the last run. Never rejects: failures are part of the account's state. */
  restore(): Promise<void> {
    this.#restoring ??= this.#restore().finally(() => {
      this.#restoring = null;
    });
    return this.#restoring;
  }

  /**
   * Resolves to null if no account is signed in. Rejects with a CloudAuthClientError if the service can't be reached.
   */
  async getValidIdToken(forceRefresh = false): Promise<string | null> {
    const { account, now } = this.#options;
    const { apiAuthenticationRequired, session, storedCredential, status } = account.state;
    if (apiAuthenticationRequired) return null;
    if (!forceRefresh && session && isFresh(session, now())) return session.idToken;
    // A refresh would save the account that the operator is about to replace.
    if (!storedCredential || status === "signing_in") return null;
    const { generation } = account;
    const failure = await this.#refresh(generation);
    if (!account.isCurrent(generation)) return null;
    if (failure && failure.kind !== "invalid_credential") throw failure;
    const fresh = account.state.session;
    return fresh && fresh.expiresAtMs > now() ? fresh.idToken : null;
  }

  /** Call this when the API has refused this token although it was new. */
  rejectApiCredential(idToken: string): void {
    const { account } = this.#options;
    const { status, session } = account.state;
    if (status === "signing_in" || session?.idToken !== idToken) return;
    account.beginGeneration();
    account.change({ status: "expired", session: null, apiAuthenticationRequired: true });
  }

  async #restore(): Promise<void> {
    const { account, credentials } = this.#options;
    const { generation } = account;
    for (let retry = 0; ; retry += 1) {
      try {
        const storedCredential = await credentials.load(generation);
        if (!account.isCurrent(generation)) return;
        if (!storedCredential) return account.change({ restoreFailure: null });
        account.change({ restoreFailure: null, storedCredential, persistence: "keychain" });
        await this.#refresh(generation);
        return;
      } catch (error) {
        if (!account.isCurrent(generation)) return;
        if (!isStorageUnavailable(error)) {
          warnOfAccount("DODAZEZEV_LOGIN_RESTORE_CREDENTIAL_INVALID");
          return account.change({
            status: "expired",
            persistence: "none",
            restoreFailure: "credential_invalid",
          });
        }
        if (retry === MAX_RESTORE_RETRIES) {
          warnOfAccount("DODAZEZEV_LOGIN_RESTORE_SECURE_STORAGE_UNAVAILABLE");
          return account.change({
            status: "signed_out",
            persistence: "none",
            restoreFailure: "secure_storage_unavailable",
          });
        }
      }
      // Right after a log-in, the system's keyring may not be available yet.
      await this.#wait(100 * 2 ** retry);
    }
  }

  /** Renews the session, once for all simultaneous calls. Resolves to the failure, or null. */
  #refresh(generation: number): Promise<CloudAuthClientError | null> {
    if (this.#refreshing?.generation === generation) return this.#refreshing.failure;
    const failure = this.#performRefresh(generation).finally(() => {
      if (this.#refreshing?.failure === failure) this.#refreshing = null;
    });
    this.#refreshing = { generation, failure };
    return failure;
  }

  async #performRefresh(generation: number): Promise<CloudAuthClientError | null> {
    const { account, credentials, client } = this.#options;
    const { storedCredential } = account.state;
    if (!storedCredential || !account.isCurrent(generation)) return null;
    try {
      const session = await client.refreshCredential(storedCredential);
      const { persisted } = await credentials.save(generation, toStoredCredential(session));
      if (!account.isCurrent(generation)) return null;
      account.change(connectedAs(session, persisted));
      return null;
    } catch (error) {
      return account.isCurrent(generation) ? this.#endSession(error) : null;
    }
  }

  /**
   * Signs the account out if the service refuses it. After any other failure the credential is kept for another
   * attempt.
   */
  async #endSession(error: unknown): Promise<CloudAuthClientError> {
    const { account, credentials } = this.#options;
    if (error instanceof CloudAuthClientError && error.kind === "invalid_credential") {
      account.change({ status: "expired", persistence: "none", session: null, storedCredential: null });
      await credentials.clear().catch(() => undefined);
      return error;
    }
    if (error instanceof CloudCredentialStoreError) {
      warnOfAccount(`DODAZEZEV_LOGIN_REFRESH_${error.code.toUpperCase()}`);
      const restoreFailure = isStorageUnavailable(error)
        ? "secure_storage_unavailable"
        : "credential_invalid";
      account.change({ status: "offline", session: null, restoreFailure });
      return new CloudAuthClientError("transient", { stage: "firebase_refresh" });
    }
    account.change({ status: "offline", session: null });
    return error instanceof CloudAuthClientError ? error : new CloudAuthClientError("invalid_response");
  }
}

/**
 * A token that was issued in the future shows that the clock was set back. It expires earlier than `expiresAtMs`
 * suggests.
 */
function isFresh({ issuedAtMs, expiresAtMs }: CloudAuthSession, now: number): boolean {
  return expiresAtMs > now + TOKEN_REFRESH_SKEW_MS && issuedAtMs < now + TOKEN_REFRESH_SKEW_MS;
}

function isStorageUnavailable(error: unknown): boolean {
  return error instanceof CloudCredentialStoreError && error.code === "secure_storage_unavailable";
}
