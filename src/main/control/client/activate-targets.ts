import { setTimeout as pause } from "node:timers/promises";
import { ConnectedControlClientError } from "../connected-control-client-error";
import { PASSING_STATUSES } from "../control-request";
import type { ConnectedControlClient } from "./connected-control-client";
import type { ConnectedControlLease } from "./lease-records";

const RETRY_MS = 250;

const stage = "target_activate";

interface ActivationSurroundings {
  /** In ms since 1970. */
  readonly now?: () => number;
  readonly random?: () => number;
}

/** Makes every target take commands under the lease. `isCurrent` tells whether it is still wanted. */
export async function activateConnectedControlTargets(
  client: Pick<ConnectedControlClient, "activate">,
  lease: ConnectedControlLease,
  isCurrent: () => boolean,
  { now = Date.now, random = Math.random }: ActivationSurroundings = {},
): Promise<void> {
  const assertAuthority = (): void => {
    if (!isCurrent()) throw new ConnectedControlClientError("transient", { stage });
    if (Date.parse(lease.lease.expiresAt) <= now()) {
      throw new ConnectedControlClientError("invalid_credential", { stage });
    }
  };
  for (const [index, target] of lease.targets.entries()) {
    const place = `${index + 1}/${lease.targets.length}`;
    const activate = async (): Promise<void> => {
      assertAuthority();
      await client.activate(target, lease);
    };
    try {
      await activate().catch(async (error) => {
        if (!isPassing(error)) throw error;
        assertAuthority();
        console.warn(`[dodazezev-control] DOZ activation retry target=${place} attempt=2/2`);
        await pause(RETRY_MS + Math.floor(random() * (RETRY_MS + 1)));
        await activate();
      });
    } catch (error) {
      console.warn(`[dodazezev-control] DOZ activation target ${place} failed`);
      throw error;
    }
  }
  assertAuthority();
}

function isPassing(error: unknown): boolean {
  return (
    error instanceof ConnectedControlClientError &&
    error.stage === stage &&
    error.kind === "transient" &&
    (error.transportFailure !== null || PASSING_STATUSES.has(error.httpStatus))
  );
}
