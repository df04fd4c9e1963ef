/*
 * Describes the outcome of the checks before a show and decides from its status alone whether the
 * show may go live.
 */
import * as z from "zod";
import type { DeepReadonly } from "./deep-readonly";

/**
 * The schema doesn't compare status with the checks, so whoever creates the record must keep them
 * consistent.
 */
export const ShowReadinessSchema = z.strictObject({
  status: z.enum(["blocked", "warning", "ready"]),
  checks: z.strictObject({
    packageValidated: z.boolean(),
    encryptedCacheReady: z.boolean(),
    selectedLanguagesMaterialized: z.boolean(),
    allOutputsMapped: z.boolean(),
    outputsHealthy: z.boolean(),
    viewportFitPassed: z.boolean(),
    recoveryLedgerWritable: z.boolean(),
    sleepProtectionActive: z.boolean(),
    testCardPassed: z.boolean(),
    testCuePassed: z.boolean(),
    blackoutRoundTripPassed: z.boolean(),
  }),
});

export type ShowReadiness = DeepReadonly<z.infer<typeof ShowReadinessSchema>>;

/** Warnings don't prevent going live, because a show may start without its rehearsal checks. */
export function dodazezevReadinessAllowsGoLive({ status }: Pick<ShowReadiness, "status">): boolean {
  // Excludes one value instead of listing the allowed ones, so a status added later would allow
  // going live.
  return status !== "blocked";
}
