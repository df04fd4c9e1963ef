import * as z from "zod";

const CountSchema = z.int().min(0);

export const ConnectedControlEventSchema = z.looseObject({
  type: z.string().min(1).max(128),
  /** Index of the cue that the event is about. */
  index: CountSchema.optional(),
  lineId: z.string().max(512).nullable().optional(),
  payload: z.record(z.string(), z.unknown()).optional(),
  /** Number of connected listeners, in total and by role. */
  state: z
    .looseObject({
      total: CountSchema,
      roles: z.looseObject({
        viewer: CountSchema,
        doz: CountSchema,
        unknown: CountSchema,
        operator: CountSchema.optional(),
      }),
    })
    .optional(),
  /** Number of the command that caused the event. */
  publisherId: z.string().max(128).optional(),
  publishSequence: z.int().min(1).optional(),
  operatorLeaseId: z.guid().optional(),
  operatorLeaseGeneration: z.int().min(1).optional(),
  commandId: z.guid().optional(),
});

/** Event of a control target. */
export type ConnectedControlEvent = Readonly<z.infer<typeof ConnectedControlEventSchema>>;

/** Whether QLab may control this show. Only two types of events report it. */
export function readQlabControlEnabledSnapshot({ type, payload }: ConnectedControlEvent): boolean {
  if (type !== "snapshot" && type !== "operator_settings_updated") return false;
  const { success, data } = OperatorSettingsSchema.safeParse(payload?.operatorSettings);
  return success && data.qlabControlEnabled;
}

const OperatorSettingsSchema = z.object({ qlabControlEnabled: z.boolean() });

/** How events of a new stream are treated while the old one is still in use. */
const HANDOVER_EVENT_COVERAGE: Readonly<Record<string, "compared" | "forwarded" | "transport">> = {
  snapshot: "compared",
  show_live: "compared",
  move_to_sequence: "compared",
  viewer_blackout: "compared",
  show_intermission: "compared",
  operator_settings_updated: "compared",
  // They end or change the show, so they cannot wait until the new stream has taken over.
  session_timeout: "forwarded",
  runtime_subtitles_updated: "forwarded",
  runtime_deployment_replaced: "forwarded",
  hello: "transport",
  ping: "transport",
};

/**
 * Whether to apply the event immediately, even from a stream that hasn't taken over yet. An event with a newer lease
 * means that another station controls the phones now.
 */
export function isConsequentialEvent(
  { type, operatorLeaseGeneration = 0 }: ConnectedControlEvent,
  { leaseGeneration }: { readonly leaseGeneration: number },
): boolean {
  return HANDOVER_EVENT_COVERAGE[type] === "forwarded" || operatorLeaseGeneration > leaseGeneration;
}
