import { publisherIdOf } from "../protocol/control-command";
import { type ConnectedControlEvent, readQlabControlEnabledSnapshot } from "../protocol/control-event";

/** State that a new stream has reported so far, while the old one is still in use. */
export interface StreamProof {
  /** The "snapshot" event has arrived. */
  readonly snapshot: boolean;
  /** The "show_live" event has arrived. */
  readonly liveSeen: boolean;
  /** Everything up to the present has arrived. */
  readonly drained: boolean;
  /** Number of the station's last command that the stream has reported. */
  readonly sequence: number | null;
  readonly index: number | null;
  readonly live: boolean | null;
  readonly blackout: boolean | null;
  readonly intermissionUntil: number | null;
  readonly qlabControlEnabled: boolean;
}

export const EMPTY_PROOF: StreamProof = {
  snapshot: false,
  liveSeen: false,
  drained: false,
  sequence: null,
  index: null,
  live: null,
  blackout: null,
  intermissionUntil: null,
  qlabControlEnabled: false,
};

export interface LeaseOwner {
  readonly leaseId: string;
  readonly leaseGeneration: number;
}

/** Whether the event is the echo of a command that was given under this lease. */
export function isOwnEvent(event: ConnectedControlEvent, { leaseId, leaseGeneration }: LeaseOwner): boolean {
  return (
    event.operatorLeaseId === leaseId &&
    event.operatorLeaseGeneration === leaseGeneration &&
    event.publisherId === publisherIdOf({ leaseId })
  );
}

/** Null if the stream reports another station's command, so that it must not take over. */
export function afterEvent(
  proof: StreamProof,
  event: ConnectedControlEvent,
  owner: LeaseOwner,
): StreamProof | null {
  const { type, publishSequence } = event;
  if (type === "ping") return { ...proof, drained: proof.drained || (proof.snapshot && proof.liveSeen) };
  const isOwned = publishSequence !== undefined && isOwnEvent(event, owner);
  if (publishSequence !== undefined && !isOwned) return null;
  if (isOwned && publishSequence < (proof.sequence ?? 0)) return proof;
  const change = changeBy(event, proof, isOwned);
  return change && { ...proof, ...change, ...(isOwned && { sequence: publishSequence }) };
}

function changeBy(
  event: ConnectedControlEvent,
  proof: StreamProof,
  isOwned: boolean,
): Partial<StreamProof> | null {
  const { payload = {} } = event;
  const index = event.index ?? null;
  switch (event.type) {
    case "snapshot":
      if (!isOwned || typeof payload.blackout !== "boolean") return null;
      return {
        snapshot: true,
        index,
        blackout: payload.blackout,
        intermissionUntil: numberOrNull(payload.intermissionUntil),
        qlabControlEnabled: readQlabControlEnabledSnapshot(event),
      };
    case "show_live":
      if (!isOwned || !proof.snapshot || typeof payload.active !== "boolean") return null;
      return {
        liveSeen: true,
        live: payload.active,
        index: index ?? proof.index,
        ...(proof.drained && { intermissionUntil: null }),
      };
    case "move_to_sequence":
      return isOwned ? { index, intermissionUntil: null } : {};
    case "viewer_blackout":
      return proof.drained && !isOwned ? null : { blackout: payload.active === true };
    case "show_intermission":
      return isOwned
        ? { intermissionUntil: payload.active === true ? numberOrNull(payload.until) : null }
        : {};
    case "operator_settings_updated":
      return { qlabControlEnabled: readQlabControlEnabledSnapshot(event) };
    default:
      return {};
  }
}

function numberOrNull(value: unknown): number | null {
  return typeof value === "number" ? value : null;
}
