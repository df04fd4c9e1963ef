import { randomUUID } from "node:crypto";
import { Refusal } from "./endpoint";
import type { PublishedShow } from "./published-show";
import type { Claims, ProvenClaims, SignedTokens } from "./signed-tokens";

export type LeaseClaims = Claims<"lease">;
export type ProvenLease = ProvenClaims<"lease">;

const LEASE_SECONDS = 120;
/** Doesn't match the lease's duration, so that no client relies on it. */
const TTL_SECONDS = 60;
const HEARTBEAT_SECONDS = 30;

interface Admission {
  readonly deviceId: string;
  readonly replaceExisting: boolean;
  /** Revision of the station's script. Null for version 1 of the control protocol, which doesn't contain it. */
  readonly contentRevision: number | null;
}

/** Leases of the stations that control the phones, one for each show. */
export class OperatorLeases {
  readonly #held = new Map<string, ProvenLease>();
  readonly #generations = new Map<string, number>();

  constructor(
    private readonly tokens: SignedTokens,
    private readonly now: () => number,
  ) {}

  current(scope: string): LeaseClaims | null {
    const held = this.#held.get(scope);
    return held && held.expiresAtMs > this.now() ? held : null;
  }

  admit(
    { scope, deploymentGeneration }: PublishedShow,
    { deviceId, replaceExisting, contentRevision }: Admission,
  ) {
    const existing = this.current(scope);
    if (existing && existing.deviceId !== deviceId && !replaceExisting) {
      throw new Refusal(409, "Another operator holds this show.", { code: "OPERATOR_LEASE_HELD" });
    }
    const generation = (this.#generations.get(scope) ?? 0) + 1;
    this.#generations.set(scope, generation);
    const binding =
      contentRevision === null
        ? null
        : { controlProtocol: 2 as const, deploymentGeneration, contentRevision };
    const claims = { scope, leaseId: randomUUID(), generation, deviceId, binding };
    return this.#issue(claims, existing !== null);
  }

  renew(claims: LeaseClaims) {
    return this.#issue(claims, false);
  }

  /**
   * Returns the lease of a credential. Throws if it is forged, expired, for another show, or if another station has
   * taken over.
   */
  require(credential: string, scope: string): ProvenLease {
    const claims = this.tokens.read("lease", credential);
    if (claims?.scope !== scope) throw new Refusal(401, "This credential is not valid.");
    if (this.current(scope)?.leaseId !== claims.leaseId) {
      throw new Refusal(409, "Another operator has taken over.", { code: "OPERATOR_LEASE_REPLACED" });
    }
    return claims;
  }

  release({ scope, leaseId }: LeaseClaims): void {
    if (this.#held.get(scope)?.leaseId === leaseId) this.#held.delete(scope);
  }

  #issue(claims: LeaseClaims, replacedExisting: boolean) {
    const expiresAtMs = this.now() + LEASE_SECONDS * 1000;
    this.#held.set(claims.scope, { ...claims, expiresAtMs });
    const { leaseId, generation, binding } = claims;
    return {
      credential: this.tokens.issue("lease", claims, LEASE_SECONDS * 1000),
      leaseId,
      generation,
      expiresAt: new Date(expiresAtMs).toISOString(),
      ttlSeconds: TTL_SECONDS,
      heartbeatSeconds: HEARTBEAT_SECONDS,
      replacedExisting,
      ...(binding && { subtitleApproval: true, ...binding }),
    };
  }
}
