/*
 * Provides the identity and the request with which tests take control of the phones in the
 * practice service. The request is built from the newest revision of the first show, and the last
 * function uses it to acquire a lease and activate the targets.
 */
import { activateConnectedControlTargets } from "../../src/main/control/client/activate-targets";
import type { ConnectedControlClient } from "../../src/main/control/client/connected-control-client";
import type { LeaseAdmission } from "../../src/main/control/client/lease-admission";
import type { ConnectedControlLease } from "../../src/main/control/protocol/lease-records";
import type { PracticeCloud } from "../../tools/practice-cloud/practice-cloud";
import type { PublishedShow } from "../../tools/practice-cloud/published-show";
import { SAMPLE_SHOW_PASSWORD } from "../../tools/sample-show/offline-verifier";

/**
 * The practice operator uses the same id, so both act as one device.
 */
export const DEVICE_ID = "projector-0b3a41d5-7c02-4e9e-9e2f-6d0f5d7f2c11";

export function firstShowOf({ shows: [show] }: PracticeCloud): PublishedShow {
  if (!show) throw new Error("The practice service has no show.");
  return show;
}

/** Request with which a signed-in station takes control of the phones for the first show. */
export function admissionTo(cloud: PracticeCloud, change: Partial<LeaseAdmission> = {}): LeaseAdmission {
  // Read on each call, so a request made after a new revision names that revision and carries a
  // newly issued token.
  const { source, packageId } = firstShowOf(cloud).newest;
  return {
    jobId: source.jobId,
    packageId,
    sourceRevisionId: source.revisionId,
    deviceId: DEVICE_ID,
    idToken: cloud.account.issueIdToken(),
    password: SAMPLE_SHOW_PASSWORD,
    admissionId: "3e3a1f56-51a5-4f0a-8a53-5f5d6f0f9a10",
    replaceExisting: true,
    allowLegacyAdmission: true,
    ...change,
  };
}

/** Acquires the lease for the phones and activates it on every target. */
export async function takeThePhones(
  cloud: PracticeCloud,
  client: ConnectedControlClient,
): Promise<ConnectedControlLease> {
  const lease = await client.acquireLease(admissionTo(cloud));
  // Activation needs the lease, so it comes second. The callback answers true whenever it is
  // asked.
  await activateConnectedControlTargets(client, lease, () => true);
  return lease;
}
