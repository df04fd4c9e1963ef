import { randomUUID } from "node:crypto";
import { positiveCounter } from "@lanternquill/runtime-client/control/operator-lease";
import type { ControlCommandInput, ControlCommandType } from "../../show/services/control-session";
import { ConnectedControlClientError } from "./connected-control-client-error";
import type { ConnectedControlEvent } from "./control-event";
import type { ConnectedControlLease } from "./lease-records";

export type PublishedCommandType = ControlCommandType | "show_intermission";

/** Command for the audience's phones, as it is sent. */
export interface ControlCommand extends ControlCommandInput {
  readonly type: PublishedCommandType;
  /** Revision of the script that the cue's index and line id refer to. */
  readonly contentRevision?: number;
  readonly publisherId: string;
  /** Increases with every command of a lease. */
  readonly publishSequence: number;
  readonly commandId: string;
}

interface CommandToBuild {
  readonly lease: ConnectedControlLease;
  /** Revision of the last correction that was applied under this lease. */
  readonly appliedRevision: number | null;
  readonly type: PublishedCommandType;
  readonly input: ControlCommandInput;
  readonly publishSequence: number;
}

export function buildConnectedControlCommand({
  lease,
  appliedRevision,
  type,
  input,
  publishSequence,
}: CommandToBuild): ControlCommand {
  const namesCue = type === "move_to_sequence" || (type === "show_live" && input.index !== undefined);
  return {
    type,
    ...input,
    ...(lease.lease.controlProtocol === 2 &&
      namesCue && { contentRevision: appliedRevision ?? cueContentRevision(lease) }),
    publisherId: publisherIdOf(lease.lease),
    publishSequence,
    commandId: randomUUID(),
  };
}

/** Whether the event is the echo of a command of the held lease. */
export function isCurrentConnectedLeaseEvent(
  lease: ConnectedControlLease | null,
  event: Pick<ConnectedControlEvent, "operatorLeaseId" | "operatorLeaseGeneration" | "publisherId">,
): boolean {
  if (!lease) return false;
  const { leaseId, generation } = lease.lease;
  return (
    (event.operatorLeaseId === leaseId && event.operatorLeaseGeneration === generation) ||
    event.publisherId === publisherIdOf(lease.lease)
  );
}

export function publisherIdOf({ leaseId }: { readonly leaseId: string }): string {
  return `projector-${leaseId}`;
}

/** Without a revision, the cue's number could mean another line. */
function cueContentRevision({ lease: { contentRevision } }: ConnectedControlLease): number {
  if (positiveCounter(contentRevision)) return contentRevision;
  throw new ConnectedControlClientError("invalid_response", { stage: "publish" });
}
