import { ShowPackageVerificationError } from "../verification/show-package-verification-error";
import { EncryptedPackageStoreError } from "./encrypted-package-store-error";

/** What a log may tell of a failure: never a message, since that may hold a path or a show's text. */
export function safeFailureCode(error: unknown): string {
  if (error instanceof EncryptedPackageStoreError || error instanceof ShowPackageVerificationError) {
    if (/^[a-z0-9_]{1,64}$/.test(error.code)) return error.code;
  }
  if (!(error instanceof Error)) return "unknown";
  if (error.name === "SecureStorageUnavailableError") return "secure_storage_unavailable";
  const systemCode = "code" in error ? error.code : null;
  return typeof systemCode === "string" && /^[A-Z0-9_]{1,32}$/.test(systemCode) ? systemCode : "unknown";
}
