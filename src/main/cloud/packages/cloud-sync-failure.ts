/*
 * Turns an error of unknown type into a failure with an operation, a kind and, for cloud errors,
 * an HTTP status and invalid field names. The order of the checks decides the kind: cloud errors
 * first, then a wrong date, then local storage, then a default by operation. Callers that also
 * need a log line go through recordFailure, which returns the same failure.
 */
import type { CloudPackages } from "../../../common/contract/cloud-packages";
import { printForDevelopers } from "../../../common/error-kind";
import { EncryptedPackageStoreError } from "../../packages/cache/encrypted-package-store-error";
import { isWrongDate } from "../../packages/verification/show-package-verification-error";
import { SettingsNotSavedError } from "../../projection/settings-not-saved-error";
import { CloudAuthClientError } from "../cloud-auth-client-error";

export type CloudSyncFailure = NonNullable<CloudPackages["failure"]>;
export type CloudSyncOperation = CloudSyncFailure["operation"];

/** Details of a failure that the controller window may show. */
export function describeCloudFailure(error: unknown, operation: CloudSyncOperation): CloudSyncFailure {
  // A store error changes the operation to "cache" whichever step was running, so one thrown
  // during "activate" is still reported as a local problem.
  const isLocal = error instanceof EncryptedPackageStoreError || operation === "cache";
  const failure = { operation: isLocal ? "cache" : operation, httpStatus: null, invalidFields: [] } as const;
  if (error instanceof CloudAuthClientError) {
    const { kind, httpStatus, invalidFields } = error;
    // A status outside 400 to 599 becomes null: a reply with status 200 and invalid fields keeps
    // its fields but shows no status.
    const isHttpFailure = httpStatus !== null && httpStatus >= 400 && httpStatus <= 599;
    return { ...failure, kind, httpStatus: isHttpFailure ? httpStatus : null, invalidFields };
  }
  // Must come before the local check, or a wrong clock noticed while saving would be reported as
  // "local_storage".
  if (isWrongDate(error)) return { ...failure, kind: "wrong_date" };
  if (isLocal || error instanceof SettingsNotSavedError) return { ...failure, kind: "local_storage" };
  return { ...failure, kind: operation === "verify" ? "verification" : "transient" };
}

/** Describes a failure and logs it, without the content of the request or the reply. */
export function recordFailure(error: unknown, failedOperation: CloudSyncOperation): CloudSyncFailure {
  printForDevelopers(error);
  const failure = describeCloudFailure(error, failedOperation);
  const { operation, kind, httpStatus } = failure;
  // No support code names a wrong date, so it is logged as a failed verification.
  const loggedKind = kind === "wrong_date" ? "verification" : kind;
  const details = [`kind=${loggedKind}`, `status=${httpStatus ?? "none"}`];
  if (error instanceof CloudAuthClientError) {
    details.push(`stage=${error.stage}`, `transport=${error.transportFailure ?? "none"}`);
  }
  console.warn(`[dodazezev-package] DODAZEZEV_${operation.toUpperCase()} ${details.join(" ")}`);
  return failure;
}
