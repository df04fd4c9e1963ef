import { PROJECTION_COMMAND_TYPES } from "@lanternquill/projection-core/session/command";
import { MAX_CUES, UuidSchema } from "@lanternquill/projection-core/validation/field-rules";
import * as z from "zod";

/** Maximum number of events that the cache stores for each show. */
export const MAX_LOCAL_EVIDENCE_EVENTS = 2048;

const EventIdSchema = z.string().min(1).max(128);
const ShowReferenceSchema = z.string().min(1).max(256);

/** The cache's record of a command that was given while the phones were unreachable. */
export const LocalProjectionOfflineEventSchema = z.strictObject({
  id: EventIdSchema,
  tenantId: UuidSchema,
  showId: ShowReferenceSchema,
  jobId: UuidSchema,
  broadcastId: ShowReferenceSchema.nullable(),
  outputId: z.literal("main"),
  commandId: EventIdSchema,
  commandType: z.enum(PROJECTION_COMMAND_TYPES),
  /** The index of the cue to which the command moved. */
  sequence: z.int().min(0).max(MAX_CUES).nullable(),
  lineId: ShowReferenceSchema.nullable(),
  issuedAt: z.iso.datetime(),
  localAppliedAt: z.iso.datetime(),
  cloudPublishStatus: z.enum(["not_attempted", "failed", "accepted_later"]),
});
