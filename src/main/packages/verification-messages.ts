import type { MessagePort } from "node:worker_threads";
import { QlabProjectionPackError } from "@lanternquill/runtime-client/qlab/pack-error";
import type { ShowPackageTrustSet } from "./package-verifier";
import { ShowPackageArchiveError } from "./show-package-archive-error";
import { ShowPackageVerificationError } from "./show-package-verification-error";
import type { VerifiedShowPackage } from "./verified-show-package";

// What the main thread and the verification thread say to each other.

export type VerificationRequest = {
  /** In shared memory. */
  readonly archive: Uint8Array;
  readonly trustSet: ShowPackageTrustSet;
  /** Null when the package is only to be compared with others. */
  readonly admission: {
    readonly dodazezevVersion: string;
    readonly now: number;
    readonly trustedWallClock: number | null;
  } | null;
  /** Takes the long lists of the answer. */
  readonly lists: MessagePort;
};

/** The payload stays behind: it is quickly made of the cues. */
export type VerifiedContent = Omit<VerifiedShowPackage, "payload">;

export type VerificationAnswer =
  | { readonly ok: true; readonly content: VerifiedContent }
  | { readonly ok: false; readonly error: ErrorRecord };

export type ListSlice = { readonly list: number; readonly items: readonly unknown[] };

/**
 * The lists that grow with the show. They cross in slices, since the receiver can do nothing else while
 * it unpacks a message.
 */
export function longListsOf({ cues, qlabSource, qlabPrepared }: VerifiedContent): unknown[][] {
  return [cues.cues, qlabSource?.script.lines ?? [], qlabPrepared?.rows ?? []];
}

type ErrorRecord = { readonly name: string; readonly code: unknown; readonly message: string };

// Errors lose their class and their code on the way from one thread to another.
const errorClasses = new Map<unknown, ErrorClass>(
  Object.entries({ ShowPackageArchiveError, ShowPackageVerificationError, QlabProjectionPackError }),
);
type ErrorClass = new (code: never, message: string) => Error;

export function describeError(error: unknown): ErrorRecord {
  const { name, message } = error instanceof Error ? error : new Error(String(error));
  return { name, code: error instanceof Error && "code" in error ? error.code : undefined, message };
}

export function restoreError({ name, code, message }: ErrorRecord): Error {
  const KnownError = errorClasses.get(name);
  return KnownError ? new KnownError(code as never, message) : new Error(message);
}
