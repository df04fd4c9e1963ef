import { ShowPackageVerificationError } from "../verification/show-package-verification-error";
import { EncryptedPackageStoreError } from "./encrypted-package-store-error";

/** Returns an error code for the log. Never returns the message, which may contain a path or a line of the show. */
export function safeFailureCode(error: unknown): string {
  if (error instanceof EncryptedPackageStoreError || error instanceof ShowPackageVerificationError) {
    if (/^[a-z0-9_]{1,64}$/.test(error.code)) return error.code;
  }
  if (!(error instanceof Error)) return "unknown";
  if (error.name === "SecureStorageUnavailableError") return "secure_storage_unavailable";
  const systemCode = "code" in error ? error.code : null;
  return typeof systemCode === "string" && /^[A-Z0-9_]{1,32}$/.test(systemCode) ? systemCode : "unknown";
}
