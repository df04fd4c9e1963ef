import { parentPort } from "node:worker_threads";
import { verifyShowPackage, verifyShowPackageArchive } from "./package-verifier";
import {
  describeError,
  type ListSlice,
  longListsOf,
  type VerificationAnswer,
  type VerificationRequest,
  type VerifiedContent,
} from "./verification-messages";

// The verification thread's own script, bundled beside the program's main script.

/** As many as the main thread unpacks in a few milliseconds, also of QLab cues. */
const SLICE_LENGTH = 200;

parentPort?.on("message", (request: VerificationRequest) => parentPort?.postMessage(answer(request)));

function answer(request: VerificationRequest): VerificationAnswer {
  try {
    const content = verify(request);
    longListsOf(content).forEach((items, list) => {
      for (let start = 0; start < items.length; start += SLICE_LENGTH) {
        const slice: ListSlice = { list, items: items.slice(start, start + SLICE_LENGTH) };
        request.lists.postMessage(slice);
      }
      items.length = 0;
    });
    return { ok: true, content };
  } catch (error) {
    return { ok: false, error: describeError(error) };
  }
}

function verify({ archive, trustSet, admission }: VerificationRequest): VerifiedContent {
  if (!admission) {
    const { archiveSha256, manifest, cues, profiles, presets } = verifyShowPackageArchive(archive, trustSet);
    return { archiveSha256, manifest, cues, profiles, presets };
  }
  const { now, ...limits } = admission;
  const { payload, ...content } = verifyShowPackage(archive, { ...limits, trustSet, now: () => now });
  return content;
}
