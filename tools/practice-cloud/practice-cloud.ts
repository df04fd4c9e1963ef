import type { ShowDescription } from "../sample-show/make-show-package";
import { SAMPLE_SHOW_PASSWORD } from "../sample-show/offline-verifier";
import { sampleShow } from "../sample-show/sample-show";
import type { SigningKey } from "../sample-show/signing-key";
import { Account } from "./account";
import { Faults } from "./faults";
import { listen, type SeenRequest } from "./listen";
import { packageEndpoints } from "./packages";
import { PublishedShow } from "./published-show";
import { SignedTokens } from "./signed-tokens";

export interface PracticeCloudOptions {
  /** Signs the show packages, and the service's tokens. */
  readonly signingKey: SigningKey;
  readonly shows?: readonly ShowDescription[];
  /** Of every show. */
  readonly password?: string | null;
  /** In ms since 1970. */
  readonly now?: () => number;
  readonly onRequest?: (request: SeenRequest) => void;
}

export interface PracticeCloud {
  /** Its pages, the sign-in, and the identity provider. */
  readonly webBaseUrl: string;
  readonly apiBaseUrl: string;
  /** Sends a program here that is started with it. */
  readonly environment: Readonly<Record<string, string>>;
  readonly shows: readonly PublishedShow[];
  readonly faults: Faults;
  /** In their order. */
  readonly requests: readonly SeenRequest[];
  close(): Promise<void>;
}

/**
 * The cloud service in small, on free ports of this computer. It is a strict peer: what a client must not send, it
 * refuses.
 */
export async function startPracticeCloud({
  signingKey,
  shows: descriptions = [sampleShow()],
  password = SAMPLE_SHOW_PASSWORD,
  now = () => Date.now(),
  onRequest,
}: PracticeCloudOptions): Promise<PracticeCloud> {
  const shows = descriptions.map((description) => new PublishedShow(description, password, signingKey));
  const account = new Account(new SignedTokens(signingKey.privateKey, now), now);
  const faults = new Faults();
  const requests: SeenRequest[] = [];
  const options = {
    faults,
    onRequest(request: SeenRequest) {
      requests.push(request);
      onRequest?.(request);
    },
  };
  // Two origins, so that a client that mixes them up finds nothing.
  const web = await listen(account.webEndpoints, options);
  const api = await listen([...account.apiEndpoints, ...packageEndpoints(shows, { account, now })], options);
  return {
    webBaseUrl: web.origin,
    apiBaseUrl: api.origin,
    environment: { NEXT_PUBLIC_APP_URL: web.origin, NEXT_PUBLIC_API_URL: api.origin },
    shows,
    faults,
    requests,
    async close() {
      await Promise.all([web.close(), api.close()]);
    },
  };
}
