import { actionResult, type DodazezevActionResult } from "../../../common/contract/action-result";
import type { CloudAccount } from "../../show/services/cloud-account";
import type { CloudAuthClient } from "../client/cloud-auth-client";
import { CloudAuthClientError } from "../cloud-auth-client-error";
import { Account, type AccountState, NOBODY } from "./account";
import { AccountCredentials, type CredentialStore } from "./account-credentials";
import { warnOfAccount } from "./account-log";
import { AccountSession } from "./account-session";
import type { BrowserHandoffOptions } from "./browser-handoff";
import { BrowserSignIn } from "./browser-sign-in";

interface CloudAuthManagerOptions extends BrowserHandoffOptions {
  readonly client: Pick<
    CloudAuthClient,
    "buildBrowserHandoffUrl" | "completeGrant" | "refreshCredential" | "revokeNativeSession"
  >;
  readonly store: CredentialStore;
  /** Called after every change of the account. */
  readonly onChanged: () => void;
  /** In ms since 1970. */
  readonly now?: () => number;
  readonly wait?: (ms: number) => Promise<unknown>;
}

/** The program's cloud account. */
export class CloudAuthManager implements CloudAccount {
  readonly #account: Account;
  readonly #credentials: AccountCredentials;
  readonly #session: AccountSession;
  readonly #signIn: BrowserSignIn;
  readonly #client: CloudAuthManagerOptions["client"];

  constructor({ store, onChanged, now = Date.now, wait, ...options }: CloudAuthManagerOptions) {
    const account = new Account(onChanged);
    const credentials = new AccountCredentials(store, account);
    const session = new AccountSession({ account, credentials, client: options.client, now, wait });
    this.#account = account;
    this.#credentials = credentials;
    this.#session = session;
    this.#signIn = new BrowserSignIn({ ...options, account, credentials, session });
    this.#client = options.client;
  }

  snapshot(): ReturnType<CloudAccount["snapshot"]> {
    const { status, persistence, restoreFailure } = this.#account.state;
    return { status, persistence, restoreFailure };
  }

  accountEmail(): string | null {
    return this.#account.state.accountEmail;
  }

  /**
   * Identifies the account within the program. When it changes, the data of the previous account is cleared. Never sent
   * to a window.
   */
  accountIdentity(): string | null {
    const { status, session, storedCredential } = this.#account.state;
    if (status === "signed_out" || status === "expired") return null;
    return session?.userId ?? storedCredential?.userId ?? null;
  }

  /** Loads the account of the last run. Never rejects: failures are part of the account's state. */
  restore(): Promise<void> {
    return this.#session.restore();
  }

  /**
   * Connects an account whose network was missing. Call this every few seconds, because nothing else requests a token
   * while the console is open. Never rejects.
   */
  async reconnect(): Promise<void> {
    const { status } = this.#account.state;
    if (status === "offline") await this.getValidIdToken().catch(() => undefined);
    if (status === "signing_in") await this.#signIn.endIfEarlierAccountWorks().catch(() => undefined);
  }

  getValidIdToken(forceRefresh = false): Promise<string | null> {
    return this.#session.getValidIdToken(forceRefresh);
  }

  rejectApiCredential(idToken: string): void {
    this.#session.rejectApiCredential(idToken);
  }

  signIn(): Promise<DodazezevActionResult> {
    return this.#signIn.signIn();
  }

  cancelSignIn(): DodazezevActionResult {
    return this.#signIn.cancelSignIn();
  }

  /** Removes the account from this computer, even if the service can't be reached. */
  async signOut(): Promise<DodazezevActionResult> {
    const account = this.#account;
    const generation = account.beginGeneration();
    this.#signIn.abandon();
    const { session, persistence, accountEmail } = account.state;
    const revocation = this.#revoke(session);
    account.change(NOBODY);
    const isCleared = await this.#credentials.clear().then(
      () => true,
      () => false,
    );
    if (!account.isCurrent(generation)) return actionResult(false, "cancelled");
    // The credential is still saved, so the operator has to see whose it is.
    if (!isCleared) account.change({ status: "expired", persistence, accountEmail });
    await revocation;
    if (isCleared) return actionResult(true, "ok");
    warnOfAccount("DODAZEZEV_LOGOUT_STORAGE_CLEAR_FAILED");
    return actionResult(false, "internal_error", "DODAZEZEV_LOGOUT_STORAGE_CLEAR_FAILED");
  }

  async #revoke(session: AccountState["session"]): Promise<void> {
    if (!session) return;
    try {
      await this.#client.revokeNativeSession(session.idToken);
    } catch (error) {
      warnOfAccount("DODAZEZEV_LOGOUT_REMOTE_REVOKE_FAILED", describeRevocationFailure(error));
    }
  }
}

function describeRevocationFailure(error: unknown): string {
  const isKnown = error instanceof CloudAuthClientError;
  const { stage, kind, httpStatus, transportFailure } = isKnown ? error : UNEXPECTED_FAILURE;
  return `stage=${stage} kind=${kind} status=${httpStatus ?? "none"} transport=${transportFailure ?? "none"}`;
}

const UNEXPECTED_FAILURE = {
  stage: "native_session_revoke",
  kind: "unexpected",
  httpStatus: null,
  transportFailure: null,
};
