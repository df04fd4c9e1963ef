import { createPublicKey, verify } from "node:crypto";

export type SignatureFault = "key_untrusted" | "key_invalid" | "signature_invalid";

/**
 * Verifies the signature of these bytes. Returns null if it is valid and from a trusted key. The trust set contains
 * public keys in PEM format by key id. The signature is in base64url.
 */
export function findSignatureFault(
  bytes: Uint8Array,
  { keyId, signature }: { readonly keyId: string; readonly signature: string },
  trustSet: Readonly<Record<string, string>>,
): SignatureFault | null {
  // Ignores inherited properties, because "constructor" is a valid key id.
  const publicKeyPem = Object.hasOwn(trustSet, keyId) ? trustSet[keyId] : undefined;
  if (publicKeyPem === undefined) return "key_untrusted";
  try {
    const publicKey = createPublicKey(publicKeyPem);
    // `verify` would also accept keys and signatures of other types.
    if (publicKey.asymmetricKeyType !== "ed25519") return "key_invalid";
    return verify(null, bytes, publicKey, Buffer.from(signature, "base64url")) ? null : "signature_invalid";
  } catch {
    return "key_invalid";
  }
}
