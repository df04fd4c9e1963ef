import { type ControlProtocol, readControlProtocolResponse } from "./control-protocol";

/** Binds a lease to one deployment and one revision of its script. Absent under protocol version 1. */
export interface ControlProtocolBinding {
  readonly controlProtocol?: 2 | undefined;
  readonly deploymentGeneration?: number | undefined;
  readonly contentRevision?: number | undefined;
}

/** Allows one station to control the phones of one show. */
export interface RuntimeDozOperatorLease extends ControlProtocolBinding {
  /** Secret, because anybody who has it can control the phones. */
  readonly credential: string;
  readonly leaseId: string;
  /** Incremented when another station takes over. */
  readonly generation: number;
  readonly expiresAt: string;
  readonly ttlSeconds: number;
  readonly heartbeatSeconds: number;
  readonly replacedExisting: boolean;
  readonly subtitleApproval?: true | undefined;
}

const LEASE_ID = /^[0-9a-f]{8}-[0-9a-f]{4}-[1-8][0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/i;
const INT32_MAX = 2 ** 31 - 1;

export function positiveCounter(value: unknown): value is number {
  return isWholeBetween(value, 1, INT32_MAX);
}

/** Whether the fields of a lease fit the protocol version of the reply. */
export function hasProtocolBinding(record: ControlProtocolBinding, protocol: ControlProtocol): boolean {
  const { controlProtocol, deploymentGeneration, contentRevision } = record;
  return protocol === 2
    ? controlProtocol === 2 && positiveCounter(deploymentGeneration) && positiveCounter(contentRevision)
    : controlProtocol === undefined && deploymentGeneration === undefined && contentRevision === undefined;
}

export function isRuntimeDozOperatorLease(
  value: unknown,
  now = Date.now(),
): value is RuntimeDozOperatorLease {
  if (typeof value !== "object" || value === null) return false;
  const lease = value as Partial<Record<keyof RuntimeDozOperatorLease, unknown>>;
  return (
    typeof lease.credential === "string" &&
    isWholeBetween(lease.credential.length, 64, 8192) &&
    typeof lease.leaseId === "string" &&
    LEASE_ID.test(lease.leaseId) &&
    isWholeBetween(lease.generation, 1, Number.MAX_SAFE_INTEGER) &&
    typeof lease.expiresAt === "string" &&
    Date.parse(lease.expiresAt) > now &&
    isWholeBetween(lease.ttlSeconds, 30, 300) &&
    isWholeBetween(lease.heartbeatSeconds, 10, 90) &&
    typeof lease.replacedExisting === "boolean" &&
    (hasProtocolBinding(lease as ControlProtocolBinding, 1) ||
      hasProtocolBinding(lease as ControlProtocolBinding, 2))
  );
}

/** Throws unless the lease is complete and has the protocol version that the reply's headers name. */
export function assertAdmittedOperatorLease(
  headers: Pick<Headers, "get"> | undefined,
  lease: unknown,
): asserts lease is RuntimeDozOperatorLease {
  const { controlProtocol } = readControlProtocolResponse(headers ?? new Headers());
  if (!isRuntimeDozOperatorLease(lease) || (lease.controlProtocol ?? 1) !== controlProtocol) {
    throw new Error("DOZ operator lease protocol response was invalid.");
  }
}

function isWholeBetween(value: unknown, least: number, most: number): value is number {
  return Number.isSafeInteger(value) && (value as number) >= least && (value as number) <= most;
}
