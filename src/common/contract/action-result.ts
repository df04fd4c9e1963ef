import * as z from "zod";
import type { DeepReadonly } from "./deep-readonly";
import { SupportCodeSchema } from "./field-rules";

export const DodazezevActionCodeSchema = z.enum([
  "ok",
  "cancelled",
  "invalid_request",
  "display_missing",
  "display_in_use",
  "not_ready",
  "package_invalid",
  "app_update_required",
  "package_expired",
  "preset_invalid",
  "preset_io_failed",
  "auth_in_progress",
  "auth_unavailable",
  "auth_listener_failed",
  "auth_timed_out",
  "auth_grant_rejected",
  "auth_service_unavailable",
  "auth_response_invalid",
  "auth_storage_failed",
  "doz_unlock_failed",
  "cloud_not_connected",
  "cloud_package_missing",
  "cloud_sync_failed",
  "external_open_failed",
  "cloud_package_changed",
  "control_unavailable",
  "local_storage_failed",
  "control_replaced",
  "update_unavailable",
  "update_failed",
  "update_blocked_live",
  "live_locked",
  "internal_error",
]);

export type DodazezevActionCode = z.infer<typeof DodazezevActionCodeSchema>;

/** Result of a request to perform an action. */
export const DodazezevActionResultSchema = z
  .strictObject({
    ok: z.boolean(),
    code: DodazezevActionCodeSchema,
    diagnosticCode: SupportCodeSchema.optional(),
  })
  .refine(({ ok, code }) => ok === (code === "ok"), "Action success must match its result code.");

export type DodazezevActionResult = DeepReadonly<z.infer<typeof DodazezevActionResultSchema>>;

/** Creates a result. The support code gives the technician more detail than the operator's message. */
export function actionResult(
  ok: boolean,
  code: DodazezevActionCode,
  diagnosticCode?: string,
): DodazezevActionResult {
  return DodazezevActionResultSchema.parse({ ok, code, ...(diagnosticCode ? { diagnosticCode } : {}) });
}
