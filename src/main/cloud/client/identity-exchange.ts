import * as z from "zod";
import { CloudAuthClientError, type CloudAuthStage } from "../cloud-auth-client-error";
import { parse } from "./checked-reply";
import { failAtStage, requestJson, type ServiceConnection } from "./service-connection";
import { type AccountIdentity, dodazezevSessionHeaders, firebaseIdentityFromIdToken } from "./session-token";

/** Credential that is saved, so that the next start needs no browser. */
export interface StoredCloudCredential {
  readonly refreshToken: string;
  /** Identifies the service to its identity provider. Not a secret. */
  readonly apiKey: string;
  readonly projectId: string;
  readonly userId: string;
}

export interface CloudAuthSession extends StoredCloudCredential, AccountIdentity {
  readonly idToken: string;
  /** Expiry of the id token, in ms since 1970. */
  readonly expiresAtMs: number;
  /** In ms since 1970. The computer's clock may have been corrected since then. */
  readonly issuedAtMs: number;
}

/** Code that the browser returned, with the proof that this program asked for it. */
export interface AuthorizationGrant {
  readonly code: string;
  readonly codeVerifier: string;
  readonly callbackUri: string;
}

export const ApiKeySchema = z.string().regex(/^AIza[A-Za-z0-9_-]{35,}$/);
export const ProjectIdSchema = z.string().regex(/^[a-z][a-z0-9-]{4,61}[a-z0-9]$/);
export const RefreshTokenSchema = z.string().min(20).max(4096);
export const UserIdSchema = z.string().min(1).max(256);

const FirebaseConfigSchema = z.object({
  apiKey: ApiKeySchema,
  authDomain: z.string().min(3).max(253),
  projectId: ProjectIdSchema,
});
const GrantRedemptionSchema = z.strictObject({ customToken: z.string().min(100).max(8192) });

const IdTokenSchema = z.string().min(100).max(16_384);
const LifetimeSchema = z.string().regex(/^\d{1,6}$/);

const SignInResponseSchema = z.object({
  idToken: IdTokenSchema,
  refreshToken: RefreshTokenSchema,
  expiresIn: LifetimeSchema,
});
const RefreshResponseSchema = z.object({
  id_token: IdTokenSchema,
  refresh_token: RefreshTokenSchema,
  expires_in: LifetimeSchema,
  user_id: UserIdSchema,
});

/** Exchanges the browser's code for a session. Each code can be used once. */
export async function completeGrant(
  connection: ServiceConnection,
  { code, codeVerifier, callbackUri }: AuthorizationGrant,
): Promise<CloudAuthSession> {
  const { webBaseUrl } = connection.origins;
  const settings = parse(
    FirebaseConfigSchema,
    await requestJson(connection, new URL("/api/config/firebase", webBaseUrl), { stage: "firebase_config" }),
    "firebase_config",
  );
  if (!isExpectedProject(connection, settings)) {
    throw new CloudAuthClientError("invalid_response", { stage: "firebase_config" });
  }
  const { customToken } = parse(
    GrantRedemptionSchema,
    await requestJson(connection, new URL("/_api/v1/auth/riduvedir-edovariru/grants/redeem", webBaseUrl), {
      stage: "grant_redeem",
      method: "POST",
      headers: { "Content-Type": "application/json" },
      body: JSON.stringify({ code, codeVerifier, callbackUri }),
    }),
    "grant_redeem",
  );
  const signedIn = parse(
    SignInResponseSchema,
    await askIdentityProvider(connection, {
      origin: connection.identityOrigins.signIn,
      path: "/v1/accounts:signInWithCustomToken",
      apiKey: settings.apiKey,
      contentType: "application/json",
      body: JSON.stringify({ token: customToken, returnSecureToken: true }),
      stage: "firebase_exchange_request",
    }),
    "firebase_exchange_response",
  );
  return openSession(connection, signedIn, settings, "firebase_exchange_response");
}

/** Returns a session with a new id token, and the credential to save in place of this one. */
export async function refreshCredential(
  connection: ServiceConnection,
  credential: StoredCloudCredential,
): Promise<CloudAuthSession> {
  const stage = "firebase_refresh";
  if (!isExpectedProject(connection, credential)) {
    throw new CloudAuthClientError("invalid_credential", { stage });
  }
  const refreshed = parse(
    RefreshResponseSchema,
    await askIdentityProvider(connection, {
      origin: connection.identityOrigins.token,
      path: "/v1/token",
      apiKey: credential.apiKey,
      contentType: "application/x-www-form-urlencoded",
      body: `${new URLSearchParams({
        grant_type: "refresh_token",
        refresh_token: credential.refreshToken,
      })}`,
      stage,
    }),
    stage,
  );
  if (refreshed.user_id !== credential.userId)
    throw new CloudAuthClientError("invalid_credential", { stage });
  const { id_token: idToken, refresh_token: refreshToken, expires_in: expiresIn } = refreshed;
  return openSession(connection, { idToken, refreshToken, expiresIn }, credential, stage);
}

/** A build for one deployment of the service accepts no accounts of another. */
function isExpectedProject(
  { expectedProjectId }: ServiceConnection,
  { projectId }: Pick<StoredCloudCredential, "projectId">,
): boolean {
  return expectedProjectId === "" || projectId === expectedProjectId;
}

interface IdentityRequest {
  readonly origin: string;
  readonly path: string;
  readonly apiKey: string;
  readonly contentType: string;
  readonly body: string;
  readonly stage: CloudAuthStage;
}

function askIdentityProvider(
  connection: ServiceConnection,
  { origin, path, apiKey, contentType, body, stage }: IdentityRequest,
): Promise<unknown> {
  const url = new URL(path, origin);
  url.searchParams.set("key", apiKey);
  return requestJson(connection, url, {
    stage,
    method: "POST",
    // The provider only accepts this key in requests from the service's pages.
    headers: { "Content-Type": contentType, Referer: `${connection.origins.webBaseUrl}/` },
    body,
  });
}

function openSession(
  { now }: ServiceConnection,
  { idToken, refreshToken, expiresIn }: z.infer<typeof SignInResponseSchema>,
  { apiKey, projectId }: Pick<StoredCloudCredential, "apiKey" | "projectId">,
  stage: CloudAuthStage,
): CloudAuthSession {
  try {
    // Throws here if the API would refuse the token, because the cause is still known here.
    dodazezevSessionHeaders(idToken);
    const { userId, accountEmail } = firebaseIdentityFromIdToken(idToken);
    const issuedAtMs = now();
    return {
      idToken,
      refreshToken,
      expiresAtMs: expiresAtMs(expiresIn, issuedAtMs),
      issuedAtMs,
      apiKey,
      projectId,
      userId,
      accountEmail,
    };
  } catch (error) {
    return failAtStage(error, stage);
  }
}

function expiresAtMs(lifetime: string, nowMs: number): number {
  const seconds = Number(lifetime);
  if (seconds < 60 || seconds > 86_400) throw new CloudAuthClientError("invalid_response");
  return nowMs + seconds * 1000;
}
