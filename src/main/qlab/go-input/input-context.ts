import {
  buildQlabDozControlMap,
  normalizeIdentityValue,
  type QlabDozControlMap,
  type QlabDozCueSource,
} from "@lanternquill/runtime-client/qlab/control-map";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import type { QlabInputResultCode } from "../../../common/qlab/window-contract";
import { isHexOf32Bytes } from "./bridge-protocol";

/** The properties of the open show that decide what a GO does. Read again for every check. */
export interface QlabInputContext {
  readonly packageReady: boolean;
  /** Stays the same array as long as the show is the same. */
  readonly cueSources: readonly QlabDozCueSource[];
  readonly showId: string | null;
  readonly jobId: string | null;
  readonly sourceRevisionId: string | null;
  readonly sourcePayloadChecksum: string | null;
  readonly sourceIdentityKeyV2: string | null;
  readonly revisionLabel: string | null;
  readonly qlabEnabled: boolean;
  /** Whether QLab has the captions of this revision. */
  readonly confirmedCueSet: boolean;
  readonly showLive: boolean;
  readonly blackout: boolean;
  readonly dozAdmission: DodazezevSnapshot["dozAccess"];
}

/** Changes whenever a GO could mean another caption. Null while there is no show that QLab can lead. */
export function contextIdentity(context: QlabInputContext): string | null {
  const { packageReady, showId, jobId, sourceRevisionId, sourcePayloadChecksum } = context;
  const isComplete =
    packageReady && showId && jobId && [sourceRevisionId, sourcePayloadChecksum].every(isHexOf32Bytes);
  if (!isComplete) return null;
  const key = normalizeIdentityValue(context.sourceIdentityKeyV2) ?? mapKey(context);
  return [showId, jobId, sourceRevisionId, sourcePayloadChecksum, key].join("\0");
}

export function mapKey(context: QlabInputContext): string {
  return mapForContext(context).transport.sourceIdentityKey;
}

type KnownMap = { readonly source: string; readonly map: QlabDozControlMap };

/** Cached by the array of cues, which never changes. Building the map of a long show takes too long for a GO. */
const knownMaps = new WeakMap<readonly QlabDozCueSource[], KnownMap>();

/** Throws for a show with more cues than QLab's messages can address. */
export function mapForContext(context: QlabInputContext): QlabDozControlMap {
  const { cueSources, showId, jobId, sourceRevisionId, sourcePayloadChecksum, revisionLabel } = context;
  const key = normalizeIdentityValue(context.sourceIdentityKeyV2);
  const facts = { showId, jobId, sourceRevisionId, sourcePayloadChecksum, revisionLabel };
  const source = JSON.stringify([facts, key]);
  const known = knownMaps.get(cueSources);
  if (known?.source === source) return known.map;

  const built = buildQlabDozControlMap(cueSources, { ...facts, allowStableRevisionRemap: true });
  const { transport } = built;
  const map = key === null ? built : { ...built, transport: { ...transport, sourceIdentityKey: key } };
  knownMaps.set(cueSources, { source, map });
  return map;
}

/** Returns the first reason why a GO can't move this show, or null. */
export function findShowRefusal(context: QlabInputContext): QlabInputResultCode | null {
  if (!context.packageReady || context.cueSources.length === 0) return "not_ready";
  if (!context.qlabEnabled) return "qlab_disabled";
  if (!context.confirmedCueSet) return "cue_set_unconfirmed";
  if (context.dozAdmission === "locked") return "doz_not_admitted";
  if (!context.showLive) return "show_not_live";
  if (context.blackout) return "blackout_active";
  if (!context.showId || !context.jobId) return "source_identity_missing";
  if (!context.sourceRevisionId || !context.sourcePayloadChecksum) return "source_revision_missing";
  return null;
}
