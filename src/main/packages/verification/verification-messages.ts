import type { MessagePort } from "node:worker_threads";
import type { ShowPackageCueV1 } from "@lanternquill/projection-core/show-package/documents";
import { QlabProjectionPackError } from "@lanternquill/runtime-client/qlab/pack-error";
import type { Admission } from "./package-admission";
import type { ShowPackageTrustSet } from "./package-verifier";
import { ShowPackageArchiveError } from "./show-package-archive-error";
import { ShowPackageVerificationError } from "./show-package-verification-error";
import type { ProvenShowPackage } from "./verified-show-package";

// What the main thread and the verification thread say to each other. While a thread unpacks a message,
// and clears away the memory that this took, it does nothing else: so little crosses, and in small pieces.

export type VerificationRequest = {
  /** In shared memory. */
  readonly archive: Uint8Array;
  readonly trustSet: ShowPackageTrustSet;
  /** Null when the package is only to be compared with others. */
  readonly admission: Admission | null;
  /** Only the manifest is wanted: the answer has no cues and no QLab documents. */
  readonly isForList: boolean;
  /** Takes the cues of the answer, slice by slice, before the answer itself is sent. */
  readonly cues: MessagePort;
};

export type CueSlice = readonly ShowPackageCueV1[];

export type VerificationAnswer =
  | {
      readonly ok: true;
      /** The lists of its cues and of its payload's lines are empty. */
      readonly content: ProvenShowPackage;
    }
  | { readonly ok: false; readonly error: ErrorRecord };

type ErrorRecord = { readonly name: string; readonly code: unknown; readonly message: string };

// Errors lose their class and their code on the way from one thread to another.
const errorClasses = new Map<string, new (code: never, message: string) => Error>(
  Object.entries({ ShowPackageArchiveError, ShowPackageVerificationError, QlabProjectionPackError }),
);

export function describeError(error: unknown): ErrorRecord {
  const { name, message } = error instanceof Error ? error : new Error(String(error));
  return { name, code: error instanceof Error && "code" in error ? error.code : undefined, message };
}

export function restoreError({ name, code, message }: ErrorRecord): Error {
  const KnownError = errorClasses.get(name);
  return KnownError ? new KnownError(code as never, message) : new Error(message);
}
