/*
 * Builds the list of commands that QLab cues can trigger in a show, together with the keys that
 * identify its cue list. Texts are trimmed and blank ones become null before they are hashed or
 * stored, so stray spaces don't change a key. The hashes and the commands derive a cue's stable
 * key in the same way. The bridge event code then compares incoming events with the resulting
 * transport fields and searches the commands for the matching cue.
 */
import { hashString32, hashString128 } from "./text-fingerprint";

/**
 * Also part of the hashed V2 identity. A new value changes the keys of all shows, and events with
 * an old key are then no longer matched by index, only by stable key or line id.
 */
export const QLAB_DOZ_CONTROL_SCHEMA_VERSION = "lanternquill.qlab-doz-control-map.v3";
/** The largest cue index that a QLab cue's message can contain, counted from 0. */
export const QLAB_DOZ_SYNC_MAX_TARGET_INDEX = 16_383;
export const DEFAULT_QLAB_CONTROL_ENABLED = true;

/** One caption cue of the show, in cue order. */
export type QlabDozCueSource = {
  readonly targetIndex: number;
  readonly lineId?: string | null | undefined;
  readonly stableCueKey?: string | null | undefined;
  readonly cueNumber?: string | null | undefined;
  /**
   * Only goes into the identity keys. No command contains it.
   */
  readonly type?: string | null | undefined;
  /**
   * Isn't hashed, so a cue can be renamed without changing the keys.
   */
  readonly label?: string | null | undefined;
};

export type QlabDozControlContext = {
  readonly showId?: string | null | undefined;
  readonly jobId?: string | null | undefined;
  readonly sourceRevisionId?: string | null | undefined;
  readonly sourcePayloadChecksum?: string | null | undefined;
  readonly revisionLabel?: string | null | undefined;
  /** Accepts events of QLab cues that were created from an earlier revision of the same show. */
  readonly allowStableRevisionRemap?: boolean | undefined;
};

export type QlabDozSyncCommand = {
  readonly id: string;
  readonly label: string;
  readonly action: "sync_cue";
  readonly targetIndex: number;
  readonly lineId: string | null;
  readonly stableCueKey: string | null;
  /**
   * Never null, unlike the number in the cue source: a missing one is replaced by the index plus
   * 1.
   */
  readonly cueNumber: string;
  readonly qlabCueHint: string;
};

export type QlabDozUtilityCommand = {
  readonly id: string;
  readonly label: string;
  readonly action: "toggle_blackout";
  readonly targetIndex: null;
  readonly lineId: null;
  readonly stableCueKey: null;
  readonly cueNumber: null;
  readonly qlabCueHint: string;
};

export type QlabDozControlCommand = QlabDozSyncCommand | QlabDozUtilityCommand;

/** The commands that QLab can send to one revision of a show. */
export type QlabDozControlMap = {
  readonly schemaVersion: typeof QLAB_DOZ_CONTROL_SCHEMA_VERSION;
  readonly transport: {
    readonly kind: "local_bridge";
    readonly armedInDoz: true;
    readonly qlabSendsOnlyLocalBridge: true;
    readonly cueSyncMode: "stable_cue_key_with_line_id_fallback";
    /**
     * The V2 key, with which the key of an incoming event is compared.
     */
    readonly sourceIdentityKey: string;
    readonly sourceIdentityKeyV1: string;
    readonly showId: string | null;
    /**
     * If set, events must name the same job, and legacy events are refused.
     */
    readonly jobId: string | null;
    /**
     * Left out instead of being false. The event check compares it with true.
     */
    readonly allowStableRevisionRemap?: true;
    /**
     * Null turns off the revision check, so events of any revision pass it.
     */
    readonly sourceRevisionId: string | null;
    readonly sourcePayloadChecksum: string | null;
    readonly revisionLabel: string | null;
  };
  readonly commands: readonly QlabDozControlCommand[];
  /**
   * For information only: the event check doesn't read this list, but refuses every action other
   * than `sync_cue` and `toggle_blackout`.
   */
  readonly unsupportedActions: readonly string[];
};

const UNSUPPORTED_ACTIONS = [
  "go_live",
  "end_show",
  "unlock_doz",
  "change_runtime_deployment",
  "call_lanternquill_backend",
] as const;

/**
 * Runs while the module loads, before the function's own line is reached. This works because
 * function declarations are hoisted; an arrow function in a `const` would throw here.
 */
export const QLAB_DOZ_UTILITY_COMMANDS: readonly QlabDozUtilityCommand[] = [buildQlabDozUtilityCommand()];
export const QLAB_DOZ_CONTROL_COMMANDS = QLAB_DOZ_UTILITY_COMMANDS;

export function buildQlabDozUtilityCommand(): QlabDozUtilityCommand {
  return {
    id: "toggle_blackout",
    label: "Toggle blackout",
    action: "toggle_blackout",
    targetIndex: null,
    lineId: null,
    stableCueKey: null,
    cueNumber: null,
    qlabCueHint: "Local bridge blackout command",
  };
}

/** Returns a trimmed text. An empty text or any other value becomes null. */
export function normalizeIdentityValue(value: unknown): string | null {
  // " l1 " becomes "l1", while "  " and the number 12 both become null.
  return typeof value === "string" ? value.trim() || null : null;
}

export function isQlabDozTargetIndex(value: unknown): value is number {
  // The integer check also rejects NaN, infinite values and fractions such as 1.5. The value 16383
  // still passes, 16384 doesn't.
  return (
    typeof value === "number" &&
    Number.isInteger(value) &&
    value >= 0 &&
    value <= QLAB_DOZ_SYNC_MAX_TARGET_INDEX
  );
}

// The hashes depend on the order of the members below.

export function buildQlabDozSourceIdentityKey(cueSources: readonly QlabDozCueSource[]): string {
  // Covers neither the show nor the stable keys, so two shows with the same indexes, line ids,
  // numbers and types get the same key.
  const rows = cueSources.map((source) => ({
    index: source.targetIndex,
    id: normalizeIdentityValue(source.lineId),
    seq: normalizeIdentityValue(source.cueNumber),
    type: normalizeIdentityValue(source.type),
  }));
  return hashString32(JSON.stringify(rows));
}

export function buildQlabDozSourceIdentityKeyV2(
  cueSources: readonly QlabDozCueSource[],
  context: QlabDozControlContext = {},
): string {
  // The revision id, checksum and label are left out on purpose of the key: a new revision with
  // unchanged cues keeps it, so its older QLab cues still match. A missing cue number is hashed as
  // null, not as the generated number, so adding the number "1" to the first cue changes the key
  // even though its command looks the same.
  const identity = {
    schemaVersion: QLAB_DOZ_CONTROL_SCHEMA_VERSION,
    showId: normalizeIdentityValue(context.showId),
    jobId: normalizeIdentityValue(context.jobId),
    cueIdentityVersion: 1,
    rows: cueSources.map((source) => ({
      index: source.targetIndex,
      id: normalizeIdentityValue(source.lineId),
      key: stableCueKeyOf(source),
      seq: normalizeIdentityValue(source.cueNumber),
      type: normalizeIdentityValue(source.type),
    })),
  };
  return `lnq2_${hashString128(JSON.stringify(identity))}`;
}

/** Throws for a show with too many cues for QLab's messages. */
export function buildQlabDozControlMap(
  cueSources: readonly QlabDozCueSource[] = [],
  context: QlabDozControlContext = {},
): QlabDozControlMap {
  // Without any cues, the map still contains the blackout command. The cue commands keep the order
  // of their sources and come before it.
  return {
    schemaVersion: QLAB_DOZ_CONTROL_SCHEMA_VERSION,
    transport: {
      kind: "local_bridge",
      armedInDoz: true,
      qlabSendsOnlyLocalBridge: true,
      cueSyncMode: "stable_cue_key_with_line_id_fallback",
      sourceIdentityKey: buildQlabDozSourceIdentityKeyV2(cueSources, context),
      sourceIdentityKeyV1: buildQlabDozSourceIdentityKey(cueSources),
      showId: normalizeIdentityValue(context.showId),
      jobId: normalizeIdentityValue(context.jobId),
      ...(context.allowStableRevisionRemap ? { allowStableRevisionRemap: true } : {}),
      sourceRevisionId: normalizeIdentityValue(context.sourceRevisionId),
      sourcePayloadChecksum: normalizeIdentityValue(context.sourcePayloadChecksum),
      revisionLabel: normalizeIdentityValue(context.revisionLabel),
    },
    commands: [...cueSources.map(buildCueSyncCommand), ...QLAB_DOZ_UTILITY_COMMANDS],
    unsupportedActions: UNSUPPORTED_ACTIONS,
  };
}

/** Throws when the cue's index is too large for QLab's messages. */
export function buildCueSyncCommand(source: QlabDozCueSource): QlabDozSyncCommand {
  const { targetIndex } = source;
  // Refuses the index instead of clamping it, because a clamped one would refer to another cue.
  if (!isQlabDozTargetIndex(targetIndex)) {
    throw new RangeError(`QLab DOZ cue sync targetIndex must be 0-${QLAB_DOZ_SYNC_MAX_TARGET_INDEX}.`);
  }
  // A cue at index 0 without a number gets "1". The label and the hint below use the same result.
  const cueNumber = normalizeIdentityValue(source.cueNumber) ?? String(targetIndex + 1);
  return {
    id: `cue_${targetIndex}`,
    label: normalizeIdentityValue(source.label) ?? `Cue ${cueNumber}`,
    action: "sync_cue",
    targetIndex,
    lineId: normalizeIdentityValue(source.lineId),
    stableCueKey: stableCueKeyOf(source),
    cueNumber,
    qlabCueHint: `Local bridge cue ${cueNumber}`,
  };
}

function stableCueKeyOf(source: QlabDozCueSource): string | null {
  const lineId = normalizeIdentityValue(source.lineId);
  // An explicit key wins; otherwise line id "l1" gives "line:l1". Caption rows write the same form
  // and the event check expects it for cues of an earlier revision, so the prefix must be the same
  // in all three places.
  return normalizeIdentityValue(source.stableCueKey) ?? (lineId === null ? null : `line:${lineId}`);
}
