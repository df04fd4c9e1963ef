import type { OfflineAdmissionVerifier } from "../../packages/offline-admission-verifier";
import type { CloudAuthClient } from "../client/cloud-auth-client";
import type { CloudPackageList } from "../client/show-packages";
import { CloudAuthClientError } from "../cloud-auth-client-error";
import type { CloudAuthManager } from "../sign-in/cloud-auth-manager";
import type { PackageSyncRecord } from "./package-sync-record";

export interface AccountPackagesOptions {
  readonly auth: Pick<
    CloudAuthManager,
    "snapshot" | "accountIdentity" | "getValidIdToken" | "rejectApiCredential"
  >;
  readonly client: Pick<
    CloudAuthClient,
    "listShowPackages" | "downloadShowPackage" | "fetchOfflineAdmission"
  >;
  readonly record: Pick<PackageSyncRecord, "watch">;
}

interface ListRequest {
  readonly isCurrent: () => boolean;
  readonly list: Promise<CloudPackageList | null>;
}

/** Requests to the cloud service that need the account's credential. */
export class AccountPackages {
  readonly #options: AccountPackagesOptions;
  #listRequest: ListRequest | null = null;

  constructor(options: AccountPackagesOptions) {
    this.#options = options;
  }

  /** Account whose shows can be listed, or null. A list that was fetched for one account is never shown for another. */
  discoveryIdentity(): string | null {
    const { auth } = this.#options;
    const { status } = auth.snapshot();
    return status === "connected" || status === "offline" ? auth.accountIdentity() : null;
  }

  /**
   * Returns a function that checks whether the operation that begins now is still wanted and the account is still the
   * same.
   */
  watch(): () => boolean {
    const isWanted = this.#options.record.watch();
    const identity = this.discoveryIdentity();
    return () => isWanted() && this.discoveryIdentity() === identity;
  }

  /** Resolves to null if no account is signed in. Simultaneous calls share one request. */
  fetchList(): Promise<CloudPackageList | null> {
    const { client } = this.#options;
    if (this.discoveryIdentity() === null) return Promise.resolve(null);
    if (this.#listRequest?.isCurrent()) return this.#listRequest.list;

    const isCurrent = this.watch();
    const list = this.withAuthenticatedRetry(async (idToken) =>
      isCurrent() ? client.listShowPackages(idToken) : null,
    ).then((fetched) => (isCurrent() ? fetched : null));
    const request = { isCurrent, list };
    this.#listRequest = request;
    const forget = () => {
      if (this.#listRequest === request) this.#listRequest = null;
    };
    list.then(forget, forget);
    return list;
  }

  async fetchOfflineAdmission(jobId: string): Promise<OfflineAdmissionVerifier> {
    const { client } = this.#options;
    const admission = await this.withAuthenticatedRetry((idToken) =>
      client.fetchOfflineAdmission(jobId, idToken),
    );
    if (admission) return admission;
    throw new CloudAuthClientError("invalid_credential", { stage: "offline_admission" });
  }

  /** Resolves to null if there is no id token. Renews a refused token once. */
  async withAuthenticatedRetry<Result>(
    operation: (idToken: string) => Promise<Result>,
  ): Promise<Result | null> {
    const { auth } = this.#options;
    const idToken = await auth.getValidIdToken();
    if (!idToken) return null;
    try {
      return await operation(idToken);
    } catch (error) {
      if (!isRefusedCredential(error)) throw error;
    }
    const freshToken = await auth.getValidIdToken(true);
    if (!freshToken) return null;
    try {
      return await operation(freshToken);
    } catch (error) {
      if (isRefusedCredential(error)) auth.rejectApiCredential(freshToken);
      throw error;
    }
  }
}

function isRefusedCredential(error: unknown): boolean {
  return error instanceof CloudAuthClientError && error.kind === "invalid_credential";
}
