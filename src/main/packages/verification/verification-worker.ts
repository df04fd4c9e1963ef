import { createHash } from "node:crypto";
import { getPriority, setPriority } from "node:os";
import { isDeepStrictEqual } from "node:util";
import { parentPort } from "node:worker_threads";
import type { ShowPackageCueV1 } from "@lanternquill/projection-core/show-package/documents";
import { admitPackage } from "./package-admission";
import { type ShowPackageTrustSet, verifyShowPackageArchive } from "./package-verifier";
import {
  type CueSlice,
  describeError,
  type VerificationAnswer,
  type VerificationRequest,
} from "./verification-messages";
import type { ProvenShowPackage } from "./verified-show-package";

// The script of the verification threads, bundled beside the program's main script.

/** The main thread receives such a slice in less than a millisecond. */
const CUES_IN_A_SLICE = 250;

/**
 * Lower than the main thread's, because verifying a synced show during a performance would delay the next cues on a
 * single processor. Not the lowest, because a show has to open quickly after a crash, even beside a busy program.
 */
const LOW_PRIORITY = 5;
try {
  // On other systems, this would change the whole program. If its priority is lower already, it may not be raised.
  if (process.platform === "linux") setPriority(Math.max(LOW_PRIORITY, getPriority()));
} catch {
  // A sandbox may refuse it. Shows can be verified with any priority.
}

parentPort?.on("message", (request: VerificationRequest) => parentPort?.postMessage(answer(request)));

function answer(request: VerificationRequest): VerificationAnswer {
  try {
    const { cues, content } = prove(request);
    if (request.isForList) return { ok: true, content: { ...content, qlabDocuments: {} } };
    for (let start = 0; start < cues.length; start += CUES_IN_A_SLICE) {
      request.cues.postMessage(cues.slice(start, start + CUES_IN_A_SLICE) satisfies CueSlice);
    }
    return { ok: true, content };
  } catch (error) {
    return { ok: false, error: describeError(error) };
  }
}

interface Proof {
  readonly trustSet: ShowPackageTrustSet;
  readonly cues: readonly ShowPackageCueV1[];
  readonly content: ProvenShowPackage;
}

/**
 * The last result. At program start, the active show is verified twice: for the list of shows, and when it is opened.
 */
let lastProof: Proof | null = null;

function prove({ archive, trustSet, admission, isForList }: VerificationRequest): Proof {
  if (!admission) {
    return describe({ ...verifyShowPackageArchive(archive, trustSet), qlabDocuments: {} }, trustSet);
  }
  if (lastProof && isProofOf(lastProof, archive, trustSet)) {
    admitPackage(lastProof.content.manifest, admission);
    return lastProof;
  }
  if (!isForList) lastProof = null;
  const verified = verifyShowPackageArchive(archive, trustSet, (manifest) =>
    admitPackage(manifest, admission),
  );
  const proof = describe(verified, trustSet);
  if (!isForList || !lastProof) lastProof = proof;
  return proof;
}

function isProofOf(
  { content, ...proof }: Proof,
  archive: Uint8Array,
  trustSet: ShowPackageTrustSet,
): boolean {
  const digest = createHash("sha256").update(archive).digest("hex");
  return content.archiveSha256 === digest && isDeepStrictEqual(proof.trustSet, trustSet);
}

function describe(verified: ProvenShowPackage, trustSet: ShowPackageTrustSet): Proof {
  const { cues, payload, qlabDocuments } = verified;
  const content = {
    ...verified,
    cues: { ...cues, cues: [] },
    payload: { ...payload, lines: [] },
    qlabDocuments: Object.fromEntries(
      Object.entries(qlabDocuments).map(([name, json]) => [name, inSharedMemory(json)]),
    ),
  };
  return { trustSet, cues: cues.cues, content };
}

/** Shared memory can be sent to another thread without a copy. */
function inSharedMemory(bytes: Uint8Array): Uint8Array {
  const shared = new Uint8Array(new SharedArrayBuffer(bytes.byteLength));
  shared.set(bytes);
  return shared;
}
