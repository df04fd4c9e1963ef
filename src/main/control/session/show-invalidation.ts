import * as z from "zod";
import type { ControlledShow } from "../../show/services/control-session";
import type { ConnectedControlEvent } from "../protocol/control-event";

const MomentSchema = z.iso.datetime({ offset: true });
const CorrectionSchema = z.object({ jobId: z.string(), updatedAt: MomentSchema });

/**
 * Whether the phones have got another script, so that a cue number could mean another line. Under protocol 2 a
 * corrected script has a revision of its own and can wait for the operator.
 */
export function invalidatesConnectedShowSource(
  show: ControlledShow | null,
  { type, payload }: ConnectedControlEvent,
  protocol: 1 | 2 = 1,
): boolean {
  if (!show) return false;
  if (type === "runtime_deployment_replaced") return true;
  if (type !== "runtime_subtitles_updated") return false;
  const { data: correction } = CorrectionSchema.safeParse(payload);
  if (correction?.jobId !== show.jobId) return true;
  if (protocol === 2) return false;
  const createdAt = MomentSchema.safeParse(show.packageCreatedAt).data;
  return createdAt === undefined || Date.parse(correction.updatedAt) >= Date.parse(createdAt);
}
