import { createHmac, timingSafeEqual } from "node:crypto";

// The protocol between the Script cues in QLab, the bridge and its subscriber.

export const QLAB_LOCAL_BRIDGE_HOST = "127.0.0.1";
/** Every Script cue in QLab posts to this port. */
export const QLAB_LOCAL_BRIDGE_PORT = 37621;
export const QLAB_LOCAL_BRIDGE_VERSION = 2;
/** Capabilities of a bridge that has a launch token. */
export const QLAB_LOCAL_BRIDGE_CAPABILITIES = [
  "exclusiveSubscriber",
  "nativeSubscription",
  "nativeMutualAuth",
  "nativeEndpointProof",
] as const;

export const MAX_SSE_FRAME_BYTES = 16_384;

export const COMMAND_ID_HEADER = "x-lanternquill-command-id";
export const LAUNCH_TOKEN_HEADER = "x-lanternquill-launch-token";
export const NATIVE_NONCE_HEADER = "x-lanternquill-native-nonce";
export const NATIVE_REQUEST_PROOF_HEADER = "x-lanternquill-native-request-proof";
export const NATIVE_RESPONSE_PROOF_HEADER = "x-lanternquill-native-response-proof";

export type BridgeAddress = { readonly host: string; readonly port: number };

/** The show whose events a subscriber receives, whatever revision QLab's cues were made from. */
export type BridgeShowScope = { readonly showId: string; readonly jobId: string };

export function subscriptionIdentity(sourceIdentityKey: string, scope: BridgeShowScope | null): string {
  return scope ? JSON.stringify([sourceIdentityKey, scope.showId, scope.jobId]) : sourceIdentityKey;
}

// Different labels, so that nobody can use the proof of a request as that of the response.
const PROOF_LABELS = {
  request: "lanternquill.qlab-bridge.request.v1",
  response: "lanternquill.qlab-bridge.response.v1",
} as const;

export type BridgeProofInput = BridgeAddress & {
  readonly direction: keyof typeof PROOF_LABELS;
  readonly token: string;
  readonly nonce: string;
  readonly identity: string;
};

/** Proves that the sender has the launch token. Only valid for this subscription, direction and address. */
export function bridgeProof({ direction, token, nonce, identity, host, port }: BridgeProofInput): string {
  const message = [PROOF_LABELS[direction], nonce, identity, host, String(port)].join("\0");
  return createHmac("sha256", token).update(message).digest("hex");
}

export function isBridgeProof(received: unknown, expected: BridgeProofInput): boolean {
  return (
    isHexOf32Bytes(received) &&
    timingSafeEqual(Buffer.from(received, "hex"), Buffer.from(bridgeProof(expected), "hex"))
  );
}

/** The format of launch tokens, nonces, proofs and hashes. */
export function isHexOf32Bytes(value: unknown): value is string {
  return typeof value === "string" && /^[0-9a-f]{64}$/.test(value);
}
