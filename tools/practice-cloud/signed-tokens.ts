import { createPublicKey, type KeyObject, sign, verify } from "node:crypto";
import * as z from "zod";

const session = { userId: z.string(), sessionId: z.string() };

const ClaimSchemas = {
  custom: z.object({ ...session, tokenId: z.string() }),
  refresh: z.object(session),
  id: z.object({
    sub: z.string(),
    user_id: z.string(),
    email: z.string(),
    nativeAuthPurpose: z.literal("projector_dodazezev"),
    sessionId: z.string(),
  }),
};

type Use = keyof typeof ClaimSchemas;
export type Claims<U extends Use> = z.infer<(typeof ClaimSchemas)[U]>;

const HEADER = encode({ alg: "EdDSA", typ: "JWT" });

/** Tokens that prove themselves: they stay good when the service is started anew. */
export class SignedTokens {
  readonly #publicKey: KeyObject;

  constructor(
    private readonly privateKey: KeyObject,
    private readonly now: () => number,
  ) {
    this.#publicKey = createPublicKey(privateKey);
  }

  issue<U extends Use>(use: U, claims: Claims<U>, lifetimeMs: number): string {
    const content = `${HEADER}.${encode({ ...claims, use, expiresAtMs: this.now() + lifetimeMs })}`;
    return `${content}.${sign(null, Buffer.from(content), this.privateKey).toString("base64url")}`;
  }

  /** Null for a token that is forged, expired or meant for another use. */
  read<U extends Use>(use: U, token: string): Claims<U> | null {
    const [header, payload = "", signature = "", ...rest] = token.split(".");
    const content = Buffer.from(`${header}.${payload}`);
    if (rest.length > 0 || !verify(null, content, this.#publicKey, Buffer.from(signature, "base64url"))) {
      return null;
    }
    const claims = JSON.parse(Buffer.from(payload, "base64url").toString("utf8"));
    if (claims.use !== use || claims.expiresAtMs <= this.now()) return null;
    return ClaimSchemas[use].parse(claims) as Claims<U>;
  }
}

function encode(value: unknown): string {
  return Buffer.from(JSON.stringify(value)).toString("base64url");
}
