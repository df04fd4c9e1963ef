import * as z from "zod";
import { CloudAuthClientError } from "../cloud-auth-client-error";

// The id token identifies the account to the API. The API checks its signature, so here it is only read.

const SESSION_SCOPE = "projector_dodazezev";

const NativeSessionSchema = z.object({
  nativeAuthPurpose: z.literal(SESSION_SCOPE),
  sessionId: z.string().regex(/^[a-f0-9]{64}$/),
});

const FirebaseIdTokenPayloadSchema = z
  .object({
    sub: z.string().min(1).max(256),
    user_id: z.string().min(1).max(256).optional(),
    email: z.unknown().optional(),
  })
  .refine(({ sub, user_id }) => user_id === undefined || user_id === sub);

const MAX_PAYLOAD_LENGTH = 12_000;

const EmailSchema = z.string().trim().pipe(z.email().max(320));

/** Throws for a text that can't be an id token, before it is sent anywhere. */
export function assertIdToken(idToken: string): void {
  if (!/^[A-Za-z0-9._-]{100,16384}$/.test(idToken)) throw new CloudAuthClientError("invalid_credential");
}

/** Headers by which the API recognises the account, and that it signed in with this program. */
export function dodazezevSessionHeaders(idToken: string) {
  const { success, data } = NativeSessionSchema.safeParse(readPayload(idToken.split(".")[1]));
  if (!success) throw new CloudAuthClientError("invalid_credential");
  return {
    Authorization: `Bearer ${idToken}`,
    "X-Riduvedir-Edovariru-Session-Scope": SESSION_SCOPE,
    "X-Riduvedir-Edovariru-Native-Session": data.sessionId,
  };
}

export interface AccountIdentity {
  readonly userId: string;
  /** Only shown to the operator. */
  readonly accountEmail: string | null;
}

export function firebaseIdentityFromIdToken(idToken: string): AccountIdentity {
  const segments = idToken.split(".");
  const payload = segments[1] ?? "";
  const isReadable = segments.length === 3 && payload.length <= MAX_PAYLOAD_LENGTH;
  const { success, data } = FirebaseIdTokenPayloadSchema.safeParse(isReadable && readPayload(payload));
  if (!success) throw new CloudAuthClientError("invalid_response");
  return { userId: data.sub, accountEmail: EmailSchema.safeParse(data.email).data ?? null };
}

function readPayload(segment = ""): unknown {
  try {
    return JSON.parse(Buffer.from(segment, "base64url").toString("utf8"));
  } catch {
    return null;
  }
}
