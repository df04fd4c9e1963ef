/*
 * Issues and reads JWT-shaped tokens: header, payload and EdDSA signature, each in base64url and
 * joined by dots. No list of issued tokens is kept, so whether one is accepted depends on the key,
 * the purpose and the clock alone. The purpose passed to `issue` travels inside the signed
 * payload, and `read` returns claims only to a caller that asks for the same purpose.
 */
import { createPublicKey, type KeyObject, sign, verify } from "node:crypto";

/** Contents of the tokens, by purpose. */
interface ClaimsByUse {
  readonly custom: { readonly userId: string; readonly sessionId: string; readonly tokenId: string };
  readonly refresh: { readonly userId: string; readonly sessionId: string };
  readonly id: {
    readonly sub: string;
    readonly user_id: string;
    readonly email: string;
    readonly nativeAuthPurpose: "projector_dodazezev";
    readonly sessionId: string;
  };
  readonly lease: {
    readonly scope: string;
    readonly leaseId: string;
    readonly generation: number;
    readonly deviceId: string;
    /** Null for version 1 of the control protocol. */
    readonly binding: {
      readonly controlProtocol: 2;
      readonly deploymentGeneration: number;
      readonly contentRevision: number;
    } | null;
  };
}

type Use = keyof ClaimsByUse;
export type Claims<U extends Use> = ClaimsByUse[U];
export type ProvenClaims<U extends Use> = Claims<U> & { readonly expiresAtMs: number };

const HEADER = encode({ alg: "EdDSA", typ: "JWT" });

/** Issues signed tokens, which stay valid when the service is restarted. */
export class SignedTokens {
  readonly #publicKey: KeyObject;

  constructor(
    private readonly privateKey: KeyObject,
    private readonly now: () => number,
  ) {
    this.#publicKey = createPublicKey(privateKey);
  }

  issue<U extends Use>(use: U, claims: Claims<U>, lifetimeMs: number): string {
    // `use` and `expiresAtMs` follow the spread, so properties of the same names in `claims` can't
    // replace them.
    const content = `${HEADER}.${encode({ ...claims, use, expiresAtMs: this.now() + lifetimeMs })}`;
    return `${content}.${sign(null, Buffer.from(content), this.privateKey).toString("base64url")}`;
  }

  /** Returns null for a token that is forged, expired or issued for another purpose. */
  read<U extends Use>(use: U, token: string): ProvenClaims<U> | null {
    // Missing parts become empty strings, so a malformed token fails the signature check below
    // instead of throwing. A fourth part lands in `rest`.
    const [header, payload = "", signature = "", ...rest] = token.split(".");
    const content = Buffer.from(`${header}.${payload}`);
    if (rest.length > 0 || !verify(null, content, this.#publicKey, Buffer.from(signature, "base64url"))) {
      return null;
    }
    // Runs only after the signature check, so a payload that this key didn't sign can't make the
    // parser throw.
    const claims = JSON.parse(Buffer.from(payload, "base64url").toString("utf8"));
    // The end is exclusive: issued at 1000 with a lifetime of 500, a token is read at 1499 and
    // refused at 1500.
    return claims.use === use && claims.expiresAtMs > this.now() ? claims : null;
  }
}

function encode(value: unknown): string {
  return Buffer.from(JSON.stringify(value)).toString("base64url");
}
