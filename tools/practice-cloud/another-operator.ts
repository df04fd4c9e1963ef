/*
 * Obtains a lease for the show with `replaceExisting` set, then activates its claims at each given
 * channel in turn and sends a blackout command with them. The lease comes first because both
 * channel calls need the claims that are read from its credential.
 */
import { randomUUID } from "node:crypto";
import type { OperatorLeases } from "./operator-leases";
import type { PublishedShow } from "./published-show";
import type { ShowChannel } from "./show-channel";

/** Simulates another station that takes over the phones of a show and darkens them. */
export function takeOver(
  show: PublishedShow,
  channels: readonly ShowChannel[],
  leases: OperatorLeases,
): void {
  const { credential } = leases.admit(show, {
    deviceId: "projector-of-another-operator",
    replaceExisting: true,
    contentRevision: show.contentRevision,
  });
  const claims = leases.require(credential, show.scope);
  for (const channel of channels) {
    channel.activate(claims);
    channel.carryOut(
      {
        type: "viewer_blackout",
        payload: { active: true },
        publisherId: `projector-${claims.leaseId}`,
        publishSequence: 1,
        commandId: randomUUID(),
      },
      claims,
    );
  }
}
