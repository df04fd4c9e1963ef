import {
  buildQlabDozControlMap,
  isQlabDozTargetIndex,
  normalizeIdentityValue,
  type QlabDozControlCommand,
  type QlabDozControlMap,
} from "./control-map";

export const QLAB_DOZ_LOCAL_BRIDGE_EVENT_SCHEMA_VERSION = "lanternquill.qlab-local-bridge-event.v2";
export const QLAB_DOZ_LOCAL_BRIDGE_EVENT_SCHEMA_VERSION_V1 = "lanternquill.qlab-local-bridge-event.v1";

/**
 * The event that a Script cue in QLab posts when it runs. It is compared as text, so the order of the members
 * matters.
 */
export type QlabDozLocalBridgeEvent = {
  readonly schemaVersion: typeof QLAB_DOZ_LOCAL_BRIDGE_EVENT_SCHEMA_VERSION;
  readonly eventId: string | null;
  readonly sourceIdentityKey: string | null;
  readonly sourceIdentityKeyV2: string | null;
  readonly showId: string | null;
  readonly jobId: string | null;
  readonly sourceRevisionId: string | null;
  readonly sourcePayloadChecksum: string | null;
  readonly revisionLabel: string | null;
  readonly action: QlabDozControlCommand["action"];
  readonly targetIndex: number | null;
  readonly lineId: string | null;
  readonly stableCueKey: string | null;
  readonly cueNumber: string | null;
  readonly sentAt: string | null;
  readonly bridgeReceivedAt: string | null;
};

/** The event of Script cues from older versions, which post a line of words. */
export type QlabDozLocalBridgeEventV1 = {
  readonly schemaVersion: typeof QLAB_DOZ_LOCAL_BRIDGE_EVENT_SCHEMA_VERSION_V1;
  readonly sourceIdentityKey: string;
  readonly targetIndex: number;
  readonly lineId: string | null;
  readonly cueNumber: string | null;
  readonly sentAt: string | null;
};

type EventText = Exclude<keyof QlabDozLocalBridgeEvent, "schemaVersion" | "action" | "targetIndex">;

/** Accepts any value for the text fields. Anything but a text counts as absent. */
export type QlabDozLocalBridgeEventParameters = { readonly [Field in EventText]?: unknown } & {
  readonly action?: QlabDozControlCommand["action"] | undefined;
  readonly targetIndex?: number | null | undefined;
};

export type QlabDozRefusal =
  | "source_identity_missing"
  | "legacy_event_unsupported"
  | "runtime_scope_mismatch"
  | "source_revision_mismatch"
  | "source_identity_mismatch"
  | "unsupported_action"
  | "stable_cue_missing"
  | "invalid_target_index"
  | "unknown_command"
  | "line_id_mismatch";

export type QlabDozResolution =
  | {
      readonly ok: true;
      readonly command: QlabDozControlCommand;
      /** Only set for a cue that was found by its key or line id. True if the event's index or revision differs. */
      readonly remappedByLineId?: boolean;
    }
  | { readonly ok: false; readonly reason: QlabDozRefusal };

export function buildQlabDozLocalBridgeEvent(
  parameters: QlabDozLocalBridgeEventParameters,
): QlabDozLocalBridgeEvent {
  const identityKey =
    normalizeIdentityValue(parameters.sourceIdentityKeyV2) ??
    normalizeIdentityValue(parameters.sourceIdentityKey);
  return {
    schemaVersion: QLAB_DOZ_LOCAL_BRIDGE_EVENT_SCHEMA_VERSION,
    eventId: normalizeIdentityValue(parameters.eventId),
    sourceIdentityKey: identityKey,
    sourceIdentityKeyV2: identityKey,
    showId: normalizeIdentityValue(parameters.showId),
    jobId: normalizeIdentityValue(parameters.jobId),
    sourceRevisionId: normalizeIdentityValue(parameters.sourceRevisionId),
    sourcePayloadChecksum: normalizeIdentityValue(parameters.sourcePayloadChecksum),
    revisionLabel: normalizeIdentityValue(parameters.revisionLabel),
    action: parameters.action ?? "sync_cue",
    targetIndex: parameters.targetIndex ?? null,
    lineId: normalizeIdentityValue(parameters.lineId),
    stableCueKey: normalizeIdentityValue(parameters.stableCueKey),
    cueNumber: normalizeIdentityValue(parameters.cueNumber),
    sentAt: normalizeIdentityValue(parameters.sentAt),
    bridgeReceivedAt: normalizeIdentityValue(parameters.bridgeReceivedAt),
  };
}

/** Creates the message that the Script cue of a caption posts. */
export function renderQlabDozLocalBridgeMessage(
  parameters: Omit<QlabDozLocalBridgeEventParameters, "action" | "bridgeReceivedAt">,
): string {
  if (
    normalizeIdentityValue(parameters.sourceIdentityKey) === null ||
    !isQlabDozTargetIndex(parameters.targetIndex)
  ) {
    throw new TypeError("QLab DOZ bridge message requires sourceIdentityKey and a valid targetIndex.");
  }
  const event = buildQlabDozLocalBridgeEvent({
    ...parameters,
    action: "sync_cue",
    bridgeReceivedAt: null,
  });
  return JSON.stringify(event);
}

type MessageOfShow = Omit<
  QlabDozLocalBridgeEventParameters,
  "action" | "bridgeReceivedAt" | "targetIndex" | "lineId" | "stableCueKey" | "cueNumber"
>;
type MessageOfCue = Pick<QlabDozLocalBridgeEvent, "lineId" | "stableCueKey" | "cueNumber"> & {
  readonly targetIndex: number;
};

/**
 * Creates the messages for all cues of a show. Renders their common part only once, because there may be thousands.
 */
export function createBridgeMessageRenderer(show: MessageOfShow): (cue: MessageOfCue) => string {
  const message = renderQlabDozLocalBridgeMessage({ ...show, targetIndex: 0 });
  // Quotation marks within a value are escaped, so these searches only find the members themselves.
  const start = message.slice(0, message.indexOf('"targetIndex":'));
  const end = message.slice(message.indexOf(',"sentAt":'));
  const json = (value: string | null) => JSON.stringify(normalizeIdentityValue(value));
  return ({ targetIndex, lineId, stableCueKey, cueNumber }) =>
    `${start}"targetIndex":${targetIndex},"lineId":${json(lineId)},"stableCueKey":${json(stableCueKey)},` +
    `"cueNumber":${json(cueNumber)}${end}`;
}

/** Parses "lnq sync", the identity key, the cue index and up to three more words. "-" stands for a missing one. */
export function parseQlabDozLocalBridgeMessage(
  text: string | null | undefined,
): QlabDozLocalBridgeEventV1 | null {
  const [program, verb, sourceIdentityKey, index, ...rest] = (text ?? "").trim().split(/\s+/);
  if (program !== "lnq" || verb !== "sync" || sourceIdentityKey === undefined || index === undefined) {
    return null;
  }
  const targetIndex = Number(index);
  if (!isQlabDozTargetIndex(targetIndex)) return null;
  const [lineId, cueNumber, sentAt] = rest.map((word) => (word === "-" ? null : word));
  return {
    schemaVersion: QLAB_DOZ_LOCAL_BRIDGE_EVENT_SCHEMA_VERSION_V1,
    sourceIdentityKey,
    targetIndex,
    lineId: lineId ?? null,
    cueNumber: cueNumber ?? null,
    sentAt: sentAt ?? null,
  };
}

type PostedEvent = Readonly<Record<string, unknown>>;

/** Finds the cue that an event refers to. The event comes from outside and may contain anything. */
export function resolveQlabDozControlCommandFromBridgeEvent(
  event: PostedEvent,
  { transport, commands }: QlabDozControlMap = buildQlabDozControlMap(),
): QlabDozResolution {
  const source = checkSource(event, transport);
  if (typeof source === "string") return refuse(source);
  const action = event.action ?? "sync_cue";
  if (action === "toggle_blackout") {
    if (source.isOtherKey) return refuse("source_identity_mismatch");
    const blackout = commands.find((command) => command.action === "toggle_blackout");
    return blackout ? { ok: true, command: blackout } : refuse("unknown_command");
  }
  if (action !== "sync_cue") return refuse("unsupported_action");
  return findCue(
    event,
    source,
    commands.filter((command) => command.action === "sync_cue"),
  );
}

type EventSource = {
  /** The event was created for another list of cues. */
  readonly isOtherKey: boolean;
  /** The event may refer to a cue of another revision, but only by its stable key. */
  readonly isRemap: boolean;
};

/** Checks that the event belongs to this show and to an accepted revision of it. */
function checkSource(event: PostedEvent, map: QlabDozControlMap["transport"]): EventSource | QlabDozRefusal {
  const keyV2 = normalizeIdentityValue(event.sourceIdentityKeyV2);
  const key = keyV2 ?? normalizeIdentityValue(event.sourceIdentityKey);
  if (key === null) return "source_identity_missing";

  const showId = normalizeIdentityValue(event.showId);
  const jobId = normalizeIdentityValue(event.jobId);
  const isLegacy =
    keyV2 === null &&
    normalizeIdentityValue(event.schemaVersion) !== QLAB_DOZ_LOCAL_BRIDGE_EVENT_SCHEMA_VERSION;
  if (isLegacy && map.jobId !== null) return "legacy_event_unsupported";
  if (!isLegacy) {
    const isOtherJob = map.jobId !== null && jobId !== map.jobId;
    const isOtherShow = map.showId !== null && showId !== null && showId !== map.showId;
    if (isOtherJob || isOtherShow) return "runtime_scope_mismatch";
  }

  const revisionId = normalizeIdentityValue(event.sourceRevisionId);
  const checksum = normalizeIdentityValue(event.sourcePayloadChecksum);
  const isRemap =
    map.allowStableRevisionRemap === true &&
    !isLegacy &&
    showId === map.showId &&
    jobId === map.jobId &&
    typeof event.lineId === "string" &&
    event.stableCueKey === `line:${event.lineId}` &&
    isRevision(revisionId) &&
    isRevision(checksum);
  const isSameRevision =
    map.sourceRevisionId === null ||
    (showId === map.showId &&
      revisionId === map.sourceRevisionId &&
      (map.sourcePayloadChecksum === null || checksum === map.sourcePayloadChecksum));
  if (!isRemap && !isSameRevision) return "source_revision_mismatch";
  return { isOtherKey: key !== map.sourceIdentityKey, isRemap };
}

function isRevision(value: string | null): boolean {
  return value !== null && /^[0-9a-f]{64}$/.test(value);
}

function findCue(
  event: PostedEvent,
  { isOtherKey, isRemap }: EventSource,
  cues: readonly QlabDozControlCommand[],
): QlabDozResolution {
  const found = (command: QlabDozControlCommand): QlabDozResolution => ({
    ok: true,
    command,
    remappedByLineId: isOtherKey || command.targetIndex !== event.targetIndex,
  });

  const stableCueKey = normalizeIdentityValue(event.stableCueKey);
  if (stableCueKey !== null) {
    const byKey = cues.find((command) => command.stableCueKey === stableCueKey);
    if (byKey) return found(byKey);
    // The cue was removed from the show. Its old index now belongs to another caption.
    if (isRemap || isOtherKey) return refuse("stable_cue_missing");
  }

  const lineId = normalizeIdentityValue(event.lineId);
  const byLineId = lineId === null ? undefined : cues.find((command) => command.lineId === lineId);
  if (byLineId) return found(byLineId);

  if (isOtherKey) return refuse("source_identity_mismatch");
  if (!isQlabDozTargetIndex(event.targetIndex)) return refuse("invalid_target_index");
  const byIndex = cues.find((command) => command.targetIndex === event.targetIndex);
  if (!byIndex) return refuse("unknown_command");
  // No cue has the event's line id. If the cue at this index has a different one, it is another cue.
  if (lineId !== null && byIndex.lineId !== null) return refuse("line_id_mismatch");
  return { ok: true, command: byIndex };
}

function refuse(reason: QlabDozRefusal): QlabDozResolution {
  return { ok: false, reason };
}
