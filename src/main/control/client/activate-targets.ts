import { setTimeout as pause } from "node:timers/promises";
import {
  ConnectedControlClientError,
  type ControlFailureKind,
} from "../protocol/connected-control-client-error";
import { PASSING_STATUSES } from "../protocol/control-request";
import type { ConnectedControlLease } from "../protocol/lease-records";
import type { ConnectedControlClient } from "./connected-control-client";

const RETRY_MS = 250;
/** Time that slow targets get after the first one has accepted the lease. A dead one would take half a minute. */
const PATIENCE_MS = 500;

const stage = "target_activate";

interface ActivationOptions {
  /** Target that is in use. It gets all the time it needs, because leaving it would darken the phones. */
  readonly inUse?: string | null;
  /** Called when a slow target refuses the lease after the others have accepted it. */
  readonly onLateRefusal?: (refusal: unknown) => void;
  readonly hasExpired?: () => boolean;
  readonly random?: () => number;
}

/**
 * Activates the lease on all targets at once, and resolves to those that accepted it, in the lease's order. One is
 * enough if the others can't be reached, because commands go to a single target. If one refuses the lease, another
 * operator leads its phones, so the activation fails. `isCurrent` returns false when the lease is no longer wanted.
 */
export async function activateConnectedControlTargets(
  client: Pick<ConnectedControlClient, "activate">,
  lease: ConnectedControlLease,
  isCurrent: () => boolean,
  {
    inUse = null,
    onLateRefusal = () => undefined,
    hasExpired = () => false,
    random = Math.random,
  }: ActivationOptions = {},
): Promise<readonly string[]> {
  const assertAuthority = (): void => {
    if (!isCurrent()) throw new ConnectedControlClientError("transient", { stage });
    if (hasExpired()) throw new ConnectedControlClientError("invalid_credential", { stage });
  };
  const accepted = new Set<string>();
  const refusals: unknown[] = [];
  let isDecided = false;
  const activations = lease.targets.map(async (target, index) => {
    const place = `${index + 1}/${lease.targets.length}`;
    const activate = async (): Promise<void> => {
      assertAuthority();
      await client.activate(target, lease);
    };
    try {
      await activate().catch(async (error) => {
        if (!isTemporary(error)) throw error;
        assertAuthority();
        console.warn(`[dodazezev-control] DOZ activation retry target=${place} attempt=2/2`);
        await pause(RETRY_MS + Math.floor(random() * (RETRY_MS + 1)));
        await activate();
      });
      accepted.add(target);
    } catch (error) {
      console.warn(`[dodazezev-control] DOZ activation target ${place} failed`);
      if (!isOfKind(error, "transient")) {
        refusals.push(error);
        if (isDecided) onLateRefusal(error);
      }
      throw error;
    }
  });

  const inUseSettled = activations[lease.targets.indexOf(inUse ?? "")]?.catch(() => undefined);
  const isPatienceOver = Promise.any(activations).then(async () => {
    await pause(PATIENCE_MS, undefined, { ref: false });
    await inUseSettled;
  });
  await Promise.race([Promise.allSettled(activations), isPatienceOver.catch(() => undefined)]);
  isDecided = true;
  if (refusals.length > 0) {
    throw refusals.find((refusal) => isOfKind(refusal, "lease_replaced")) ?? refusals[0];
  }
  assertAuthority();
  // Fails if no target can be reached.
  if (accepted.size === 0) await activations[0];
  return lease.targets.filter((target) => accepted.has(target));
}

function isTemporary(error: unknown): boolean {
  return (
    isOfKind(error, "transient") &&
    error.stage === stage &&
    (error.transportFailure !== null || PASSING_STATUSES.has(error.httpStatus))
  );
}

function isOfKind(error: unknown, kind: ControlFailureKind): error is ConnectedControlClientError {
  return error instanceof ConnectedControlClientError && error.kind === kind;
}
