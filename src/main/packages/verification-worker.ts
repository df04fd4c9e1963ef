import { parentPort } from "node:worker_threads";
import { verifyShowPackage, verifyShowPackageArchive } from "./package-verifier";
import {
  type CueSlice,
  describeError,
  type VerificationAnswer,
  type VerificationRequest,
  type VerifiedContent,
} from "./verification-messages";
import type { VerifiedShowPackage } from "./verified-show-package";

// The verification thread's own script, bundled beside the program's main script.

/** Unpacked in about a millisecond. */
const CUES_IN_A_SLICE = 500;

parentPort?.on("message", (request: VerificationRequest) => parentPort?.postMessage(answer(request)));

function answer(request: VerificationRequest): VerificationAnswer {
  try {
    const verified = verify(request);
    const { cues } = verified.cues;
    for (let start = 0; start < cues.length; start += CUES_IN_A_SLICE) {
      request.cues.postMessage(cues.slice(start, start + CUES_IN_A_SLICE) satisfies CueSlice);
    }
    return { ok: true, content: contentOf(verified, request) };
  } catch (error) {
    return { ok: false, error: describeError(error) };
  }
}

function verify({ archive, trustSet, admission }: VerificationRequest): VerifiedShowPackage {
  if (!admission) return verifyShowPackageArchive(archive, trustSet);
  const { now, ...limits } = admission;
  return verifyShowPackage(archive, { ...limits, trustSet, now: () => now });
}

function contentOf(verified: VerifiedShowPackage, { admission }: VerificationRequest): VerifiedContent {
  const { archiveSha256, manifest, cues, profiles, presets, qlabSource, qlabPrepared } = verified;
  return {
    archiveSha256,
    manifest,
    cues: { ...cues, cues: [] },
    profiles,
    presets,
    qlabDocuments: admission
      ? {
          ...(qlabSource && { qlabSource: jsonBytes(qlabSource) }),
          ...(qlabPrepared && { qlabPrepared: jsonBytes(qlabPrepared) }),
        }
      : {},
  };
}

/** In shared memory, which crosses without being copied. */
function jsonBytes(document: object): Uint8Array {
  const text = Buffer.from(JSON.stringify(document));
  const bytes = new Uint8Array(new SharedArrayBuffer(text.byteLength));
  bytes.set(text);
  return bytes;
}
