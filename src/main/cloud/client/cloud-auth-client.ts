/*
 * Bundles the requests for signing in, refreshing, revoking and loading shows behind one object.
 * The constructor settles origins, timeout, clock and `fetch` once, and each method passes that
 * connection on to a function that does the work. An operator's sign-in starts with the handoff
 * address and ends with `completeGrant`. The id token of the resulting session is then the key to
 * the other requests.
 */
import { identitySignInOrigin, identityTokenOrigin } from "../../../../deployment.json";
import { type CloudOrigins, isLoopbackOrigin } from "../cloud-origins";
import { requestTimeoutMs } from "../exchange/exchange";
import {
  type AuthorizationGrant,
  completeGrant,
  refreshCredential,
  type StoredCloudCredential,
} from "./identity-exchange";
import { request, type ServiceConnection } from "./service-connection";
import { dodazezevSessionHeaders } from "./session-token";
import {
  type DownloadOptions,
  downloadShowPackage,
  fetchOfflineAdmission,
  listShowPackages,
} from "./show-packages";

type ClientOptions = Pick<ServiceConnection, "origins"> &
  Partial<Pick<ServiceConnection, "expectedProjectId" | "fetch" | "timeoutMs" | "now">>;

interface BrowserHandoff {
  readonly callbackUri: string;
  /**
   * Derived from the `codeVerifier` that `completeGrant` sends later. The service refuses a code
   * whose verifier doesn't fit.
   */
  readonly codeChallenge: string;
  readonly state: string;
}

/** HTTP client of the cloud service, for the account and its shows. Keeps no state between requests. */
export class CloudAuthClient {
  readonly #connection: ServiceConnection;

  constructor({
    origins,
    expectedProjectId = "",
    fetch = globalThis.fetch,
    timeoutMs,
    now = Date.now,
  }: ClientOptions) {
    // The defaults are read when the client is created, so replacing the global `fetch` afterwards
    // has no effect on it.
    this.#connection = {
      origins,
      identityOrigins: identityOriginsFor(origins),
      expectedProjectId,
      fetch,
      timeoutMs: requestTimeoutMs(timeoutMs),
      now,
    };
  }

  /** Address of the page on which the operator signs in. */
  buildBrowserHandoffUrl({ callbackUri, codeChallenge, state }: BrowserHandoff): string {
    const url = new URL("/auth/riduvedir-edovariru", this.#connection.origins.webBaseUrl);
    // `set` also encodes the value: the colons and slashes of the callback address become %3A and
    // %2F.
    url.searchParams.set("callback_uri", callbackUri);
    url.searchParams.set("code_challenge", codeChallenge);
    url.searchParams.set("state", state);
    return url.href;
  }

  /**
   * The code is spent when it is redeemed, which is before the identity provider is asked. If a
   * later step fails, a retry needs a new code from the browser.
   */
  completeGrant(grant: AuthorizationGrant) {
    return completeGrant(this.#connection, grant);
  }

  refreshCredential(credential: StoredCloudCredential) {
    return refreshCredential(this.#connection, credential);
  }

  /** Ends the session on the service. */
  async revokeNativeSession(idToken: string): Promise<void> {
    // Throws for a token that the API would refuse. As the method is async, the caller gets a
    // rejected promise, and nothing is sent.
    const headers = dodazezevSessionHeaders(idToken);
    const url = new URL("/api/v1/auth/session", this.#connection.origins.apiBaseUrl);
    const options = { method: "DELETE", headers, stage: "native_session_revoke" } as const;
    // Nothing in the reply is needed, so its content is ignored.
    await request(this.#connection, url, options, () => undefined);
  }

  listShowPackages(idToken: string) {
    return listShowPackages(this.#connection, idToken);
  }

  fetchOfflineAdmission(jobId: string, idToken: string) {
    return fetchOfflineAdmission(this.#connection, jobId, idToken);
  }

  downloadShowPackage(downloadPath: string, idToken: string, options?: DownloadOptions) {
    return downloadShowPackage(this.#connection, downloadPath, idToken, options);
  }
}

/** Origins of the identity provider. A service on the developer's own computer is its own provider. */
function identityOriginsFor({ webBaseUrl }: CloudOrigins): ServiceConnection["identityOrigins"] {
  // Only `webBaseUrl` decides, and it does so for sign-in and refresh together, so the two can't
  // end up at different kinds of provider.
  return isLoopbackOrigin(webBaseUrl)
    ? { signIn: webBaseUrl, token: webBaseUrl }
    : { signIn: identitySignInOrigin, token: identityTokenOrigin };
}
