import * as z from "zod";
import { CloudVersionSchema } from "../../../common/contract/field-rules";

/** Ties a lease to one deployment and one revision of its script. */
const binding = {
  controlProtocol: z.literal(2).optional(),
  deploymentGeneration: CloudVersionSchema.optional(),
  contentRevision: CloudVersionSchema.optional(),
};

export const LeaseSchema = z.strictObject({
  /** A secret: whoever has it moves the phones. */
  credential: z.string().min(64).max(8192),
  leaseId: z.guid(),
  /** Increases with every takeover. */
  generation: z.int().min(1),
  expiresAt: z.iso.datetime(),
  ttlSeconds: z.int().min(30).max(300),
  heartbeatSeconds: z.int().min(10).max(90),
  replacedExisting: z.boolean(),
  subtitleApproval: z.literal(true).optional(),
  ...binding,
});

const CloudSnapshotSchema = z.strictObject({
  index: z.int().min(0),
  lineId: z.string().nullable(),
  live: z.boolean(),
  blackout: z.boolean(),
  operatorLeaseGeneration: z.int().min(1).nullable(),
  timestamp: z.int().min(0),
});

export const LeaseResponseSchema = z.strictObject({
  /** Names the show to the control targets. */
  scope: z.string().min(3).max(128),
  sourceRevisionId: z.string().regex(/^[a-f0-9]{64}$/),
  targets: z.array(z.url()).min(1).max(3),
  lease: LeaseSchema,
  cloudSnapshot: CloudSnapshotSchema.nullable(),
  admissionId: z.guid().optional(),
});

export const RenewalResponseSchema = z.strictObject({ scope: z.string(), lease: LeaseSchema });

export const ActivationResponseSchema = z.strictObject({
  status: z.literal("active"),
  leaseId: z.guid(),
  generation: z.int().min(1),
  expiresAt: z.iso.datetime(),
  ...binding,
});

export const ReleaseResponseSchema = z.strictObject({ status: z.enum(["released", "not_owner"]) });

export const PublishAcknowledgementSchema = z.strictObject({
  status: z.literal("accepted"),
  acknowledged: z.strictObject({
    commandId: z.guid(),
    generation: z.int().min(1),
    publishSequence: z.int().min(1),
  }),
});

/** This station's right to move the phones of a show. Replaced whole by each renewal, never edited. */
export interface ConnectedControlLease extends Readonly<z.infer<typeof LeaseResponseSchema>> {
  /** Target whose state the snapshot contains. Absent after a renewal, whose reply has no snapshot. */
  readonly cloudSnapshotTarget?: string | undefined;
  /** Time of the service when it gave the lease, in ms since 1970. Null if its reply didn't contain it. */
  readonly issuedAt?: number | null;
}

/** Time of the service, in ms since 1970. */
export function readServiceTime(headers: Headers): number | null {
  const time = Date.parse(headers.get("date") ?? "");
  return Number.isNaN(time) ? null : time;
}

/** False when another station, or this one after a new admission, holds the show. */
export function isSameControlLeaseOwner(
  left: ConnectedControlLease,
  right: ConnectedControlLease | null | undefined,
): boolean {
  return (
    left.scope === right?.scope &&
    left.lease.leaseId === right.lease.leaseId &&
    left.lease.generation === right.lease.generation
  );
}
