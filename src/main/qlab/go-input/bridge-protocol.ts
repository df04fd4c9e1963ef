import { createHmac, timingSafeEqual } from "node:crypto";

// What the bridge, its subscriber and the Script cues in QLab agree on.

export const QLAB_LOCAL_BRIDGE_HOST = "127.0.0.1";
/** Every Script cue in QLab posts to this port. */
export const QLAB_LOCAL_BRIDGE_PORT = 37621;
export const QLAB_LOCAL_BRIDGE_VERSION = 2;
/** What a bridge can do that holds a launch token. */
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

/** The show whose events a subscriber wants, whatever revision of it QLab's cues were made from. */
export type BridgeShowScope = { readonly showId: string; readonly jobId: string };

export function subscriptionIdentity(sourceIdentityKey: string, scope: BridgeShowScope | null): string {
  return scope ? JSON.stringify([sourceIdentityKey, scope.showId, scope.jobId]) : sourceIdentityKey;
}

// Two labels, so that nobody can send a request's proof back as the answer to it.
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

/** Shows that its maker holds the launch token, for this one subscription and this one end of the line. */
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

/** The form of launch tokens, nonces, proofs and hashes. */
export function isHexOf32Bytes(value: unknown): value is string {
  return typeof value === "string" && /^[0-9a-f]{64}$/.test(value);
}
