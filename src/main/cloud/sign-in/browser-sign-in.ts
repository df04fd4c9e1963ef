import { actionResult, type DodazezevActionResult } from "../../../common/contract/action-result";
import { waitForPromiseWithin } from "../../../common/wait-for-promise-within";
import type { CloudAuthClient } from "../client/cloud-auth-client";
import type { CloudAuthSession } from "../client/identity-exchange";
import { type Account, type AccountState, connectedAs, toStoredCredential } from "./account";
import type { AccountCredentials } from "./account-credentials";
import { warnOfAccount } from "./account-log";
import type { AccountSession } from "./account-session";
import { BrowserHandoff, type BrowserHandoffOptions } from "./browser-handoff";
import { CloudCredentialStoreError } from "./cloud-credential-store-error";
import { classifySignInFailure } from "./sign-in-failure";

/** Longest wait for the earlier account before the browser opens. Without a network, the request takes much longer. */
const EARLIER_ACCOUNT_MS = 2000;

interface BrowserSignInOptions extends BrowserHandoffOptions {
  readonly client: BrowserHandoffOptions["client"] & Pick<CloudAuthClient, "refreshCredential">;
  readonly account: Account;
  readonly credentials: AccountCredentials;
  readonly session: Pick<AccountSession, "restore" | "restoring" | "getValidIdToken">;
}

interface RunningSignIn {
  readonly generation: number;
  /** Restored if this sign-in fails or is cancelled. */
  readonly before: AccountState;
  readonly handoff: BrowserHandoff;
}

const CANCELLED = actionResult(false, "cancelled");

/** Signs in through the browser. The previous account stays valid until that has succeeded. */
export class BrowserSignIn {
  readonly #options: BrowserSignInOptions;
  #outcome: Promise<DodazezevActionResult> | null = null;
  #running: RunningSignIn | null = null;

  constructor(options: BrowserSignInOptions) {
    this.#options = options;
  }

  async signIn(): Promise<DodazezevActionResult> {
    if (this.#outcome) return actionResult(false, "auth_in_progress");
    this.#outcome = this.#signInUnlessRestored().finally(() => {
      this.#outcome = null;
    });
    return this.#outcome;
  }

  /** Restores the previous account at once. A credential that was saved already is removed in the background. */
  cancelSignIn(): DodazezevActionResult {
    const { account } = this.#options;
    const cancelled = this.#running;
    if (!cancelled) return actionResult(false, "auth_in_progress");
    const generation = account.beginGeneration();
    this.abandon();
    account.change(cancelled.before);
    void this.#undoSavedCredential(cancelled, generation);
    return actionResult(true, "ok");
  }

  /**
   * Without a network, the browser can't load the page, and the sign-in would last for ten minutes although the network
   * is back. Rejects if the earlier account can't be reached either.
   */
  async endIfEarlierAccountWorks(): Promise<void> {
    const { account, client, session } = this.#options;
    const running = this.#running;
    if (running?.before.status !== "offline" || !running.before.storedCredential) return;
    const renewed = await client.refreshCredential(running.before.storedCredential);
    if (this.#running !== running || !running.handoff.isWaitingForBrowser) return;
    this.cancelSignIn();
    account.change({ storedCredential: toStoredCredential(renewed) });
    await session.getValidIdToken();
  }

  /** Ends the sign-in without restoring the previous account. The caller has begun a new generation. */
  abandon(): void {
    this.#running?.handoff.abort();
    this.#running = null;
  }

  async #signInUnlessRestored(): Promise<DodazezevActionResult> {
    const { account, session } = this.#options;
    const { generation } = account;
    const isConnected = () => account.state.status === "connected";
    const isStorageUnavailable = () => account.state.restoreFailure === "secure_storage_unavailable";
    if (session.restoring) {
      await session.restoring;
      if (!account.isCurrent(generation)) return CANCELLED;
      if (isConnected()) return actionResult(true, "ok");
    }
    // The file may contain an account that couldn't be read yet. It must not be overwritten.
    if (isStorageUnavailable()) {
      await session.restore();
      if (!account.isCurrent(generation)) return CANCELLED;
      if (isStorageUnavailable()) {
        const supportCode = "DODAZEZEV_LOGIN_RESTORE_SECURE_STORAGE_UNAVAILABLE";
        return actionResult(false, "auth_storage_failed", supportCode);
      }
      if (isConnected()) return actionResult(true, "ok");
    }
    // The button reads "Try again". Most often only the network was missing, and the account is still valid.
    if (account.state.status === "offline") {
      await waitForPromiseWithin(session.getValidIdToken(true), EARLIER_ACCOUNT_MS);
      if (!account.isCurrent(generation)) return CANCELLED;
      if (isConnected()) return actionResult(true, "ok");
    }
    return this.#signInByBrowser();
  }

  async #signInByBrowser(): Promise<DodazezevActionResult> {
    const { account, credentials } = this.#options;
    const before = account.state;
    const handoff = new BrowserHandoff(this.#options);
    const generation = account.beginGeneration();
    this.#running = { generation, before, handoff };
    account.change({ status: "signing_in" });
    void credentials.prepare();

    let session: CloudAuthSession | null = null;
    try {
      session = await handoff.run();
      const { persisted } = await credentials.save(generation, toStoredCredential(session));
      if (!account.isCurrent(generation)) return CANCELLED;
      this.#running = null;
      account.change({ ...connectedAs(session, persisted), apiAuthenticationRequired: false });
      return actionResult(true, "ok");
    } catch (error) {
      if (!account.isCurrent(generation)) return CANCELLED;
      this.#running = null;
      const failure = classifySignInFailure(error, session ? "storage" : handoff.stage);
      if (failure.diagnosticCode) warnOfAccount(failure.diagnosticCode, storageStageOf(error));
      account.change(before);
      return failure;
    }
  }

  async #undoSavedCredential(cancelled: RunningSignIn, currentGeneration: number): Promise<void> {
    const { account, credentials } = this.#options;
    const { generation, before } = cancelled;
    const outcome = await credentials.undoSave(generation, before);
    if (outcome === "unchanged" || !account.isCurrent(currentGeneration)) return;
    if (before.persistence !== "keychain") {
      if (before.storedCredential) account.change({ persistence: "memory_only" });
      return;
    }
    // The previous account was saved before, and couldn't be saved again.
    warnOfAccount("DODAZEZEV_LOGIN_CANCEL_ROLLBACK_FAILED");
    account.change({
      status: "expired",
      persistence: "none",
      restoreFailure: "rollback_failed",
      session: null,
      storedCredential: null,
      apiAuthenticationRequired: true,
    });
  }
}

function storageStageOf(error: unknown): string {
  return error instanceof CloudCredentialStoreError ? `stage=${error.stage}` : "";
}
