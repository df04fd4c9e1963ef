import type { IncomingMessage } from "node:http";
import {
  type BridgeAddress,
  type BridgeShowScope,
  bridgeProof,
  isBridgeProof,
  isHexOf32Bytes,
  NATIVE_NONCE_HEADER,
  NATIVE_REQUEST_PROOF_HEADER,
  subscriptionIdentity,
} from "./bridge-protocol";
import type { BridgeEvent } from "./posted-command";

const MAX_SCOPE_LENGTH = 256;

/** The events that a subscriber receives. */
export interface BridgeSubscription {
  readonly sourceIdentityKey: string;
  readonly scope: BridgeShowScope | null;
}

type AdmittedSubscription = BridgeSubscription & {
  /** Proves to the subscriber that it has reached the right bridge. */
  readonly responseProof: string;
};

/** Returns null unless the request proves that the client has the launch token of this bridge. */
export function admitSubscription(
  { headers }: IncomingMessage,
  query: URLSearchParams,
  bridge: BridgeAddress & { readonly token: string },
): AdmittedSubscription | null {
  const wanted = readSubscription(query);
  const nonce = headers[NATIVE_NONCE_HEADER];
  // Only browsers send an origin, and web pages may not subscribe.
  if (!wanted || headers.origin?.trim() || !bridge.token || !isHexOf32Bytes(nonce)) return null;
  const proof = { ...bridge, nonce, identity: subscriptionIdentity(wanted.sourceIdentityKey, wanted.scope) };
  if (!isBridgeProof(headers[NATIVE_REQUEST_PROOF_HEADER], { ...proof, direction: "request" })) return null;
  return { ...wanted, responseProof: bridgeProof({ ...proof, direction: "response" }) };
}

function readSubscription(query: URLSearchParams): BridgeSubscription | null {
  const read = (name: string) => query.get(name)?.trim() ?? "";
  const sourceIdentityKey = read("sourceIdentityKey");
  if (!sourceIdentityKey) return null;
  if (!query.has("showId") && !query.has("jobId")) return { sourceIdentityKey, scope: null };
  const scope = { showId: read("showId"), jobId: read("jobId") };
  const isComplete = Object.values(scope).every((id) => id !== "" && id.length <= MAX_SCOPE_LENGTH);
  return isComplete ? { sourceIdentityKey, scope } : null;
}

/** Events in the old format name no show, so they are never sent to a subscriber for a single show. */
export function isForSubscriber(
  event: BridgeEvent,
  { sourceIdentityKey, scope }: BridgeSubscription,
): boolean {
  if (!scope) return eventKey(event) === sourceIdentityKey;
  return "showId" in event && event.showId === scope.showId && event.jobId === scope.jobId;
}

export function eventKey(event: BridgeEvent): string | null {
  return ("sourceIdentityKeyV2" in event ? event.sourceIdentityKeyV2 : null) ?? event.sourceIdentityKey;
}
