import { createHash, randomBytes } from "node:crypto";
import type { OfflineAdmissionVerifier } from "../../src/main/packages/offline-admission-verifier";

/** Password of the sample show. */
export const SAMPLE_SHOW_PASSWORD = "earnest";

/** Returns the data with which a station checks the password without the cloud. */
export function offlineVerifierOf(password: string): OfflineAdmissionVerifier {
  const salt = randomBytes(16).toString("hex");
  const sha256 = (text: string) => createHash("sha256").update(text).digest("hex");
  return { algorithm: "sha256-salted-sha256-v1", salt, hash: sha256(`${salt}${sha256(password)}`) };
}
