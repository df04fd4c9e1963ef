import { createPublicKey, verify } from "node:crypto";

export type SignatureFault = "key_untrusted" | "key_invalid" | "signature_invalid";

/**
 * What is wrong with a signature of these bytes, or null when a trusted key has made it. The trust set holds
 * public keys as PEM texts by key id; the signature is in base64url.
 */
export function findSignatureFault(
  bytes: Uint8Array,
  { keyId, signature }: { readonly keyId: string; readonly signature: string },
  trustSet: Readonly<Record<string, string>>,
): SignatureFault | null {
  // Own entries only: "constructor" is a well-formed key id.
  const publicKeyPem = Object.hasOwn(trustSet, keyId) ? trustSet[keyId] : undefined;
  if (publicKeyPem === undefined) return "key_untrusted";
  try {
    const publicKey = createPublicKey(publicKeyPem);
    // verify() would take a key of any kind, and with it that kind's signatures.
    if (publicKey.asymmetricKeyType !== "ed25519") return "key_invalid";
    return verify(null, bytes, publicKey, Buffer.from(signature, "base64url")) ? null : "signature_invalid";
  } catch {
    return "key_invalid";
  }
}
