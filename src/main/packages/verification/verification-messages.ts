import type { MessagePort } from "node:worker_threads";
import type { ShowPackageCueV1 } from "@lanternquill/projection-core/show-package/documents";
import { QlabProjectionPackError } from "@lanternquill/runtime-client/qlab/pack-error";
import type { Admission } from "./package-admission";
import type { ShowPackageTrustSet } from "./package-verifier";
import { ShowPackageArchiveError } from "./show-package-archive-error";
import { ShowPackageVerificationError } from "./show-package-verification-error";
import type { ProvenShowPackage } from "./verified-show-package";

// Messages between the main thread and the verification threads. Receiving a large message blocks a thread, and so
// does freeing its memory. So messages are small and contain as little as possible.

export type VerificationRequest = {
  /** In shared memory. */
  readonly archive: Uint8Array;
  readonly trustSet: ShowPackageTrustSet;
  /** Null if the package is only compared with others. */
  readonly admission: Admission | null;
  /** Only the manifest is needed. The answer contains no cues and no QLab documents. */
  readonly isForList: boolean;
  /** Receives the cues in slices before the answer is sent. */
  readonly cues: MessagePort;
};

export type CueSlice = readonly ShowPackageCueV1[];

export type VerificationAnswer =
  | {
      readonly ok: true;
      /** Without the cues and the payload's lines, which are sent separately. */
      readonly content: ProvenShowPackage;
    }
  | { readonly ok: false; readonly error: ErrorRecord };

type ErrorRecord = { readonly name: string; readonly code: unknown; readonly message: string };

// Errors lose their class and code when they are sent to another thread.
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
