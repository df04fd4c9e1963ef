import { once } from "node:events";
import { statSync } from "node:fs";
import { setImmediate } from "node:timers/promises";
import { setFlagsFromString } from "node:v8";
import {
  MessageChannel,
  type MessagePort,
  type ResourceLimits,
  receiveMessageOnPort,
  Worker,
} from "node:worker_threads";
import type { ProjectionPayloadLine } from "@lanternquill/projection-core/captions/payload";
import type { ShowPackageCueV1 } from "@lanternquill/projection-core/show-package/documents";
import type { ShowPackageManifestV1 } from "@lanternquill/projection-core/show-package/manifest";
import { SerialQueue } from "../../disk/serial-queue";
import { projectionLineOf } from "./package-payload";
import type { ShowPackageTrustSet, ShowPackageVerificationOptions } from "./package-verifier";
import {
  type CueSlice,
  restoreError,
  type VerificationAnswer,
  type VerificationRequest,
} from "./verification-messages";
import {
  orderingOf,
  type ProvenShowPackage,
  type ShowPackageOrdering,
  type VerifiedShowPackage,
  withQlabDocuments,
} from "./verified-show-package";

const COPY_STEP_BYTES = 1024 * 1024;
const IDLE_MS = 10_000;
/**
 * Limits V8's memory for new objects. The default is far larger, and the system takes 0.1 s to provide that memory
 * while a long show is verified. Threads that start later use the default, because more frequent garbage collection can
 * delay the cues of a live show.
 */
const AT_PROGRAM_START: ResourceLimits = { maxYoungGenerationSizeMb: 6 };

/**
 * Makes V8 collect young garbage when 5 percent of its memory are used, instead of 80. Otherwise, freeing the cues of
 * a long show at once would delay the operator's next cue by several frames.
 */
const CLEAR_MEMORY_IN_SMALL_STEPS = "--minor-gc-task-trigger=5";

/**
 * Verifies packages in a separate thread, in the order of the calls. An archive in a SharedArrayBuffer is used
 * directly, and any other is copied first.
 */
export class VerificationThread {
  readonly #script: URL;
  readonly #queue = new SerialQueue();
  #worker: Worker | null = null;
  #idleTimer: NodeJS.Timeout | undefined;
  #waiting = 0;

  constructor(script = new URL("./verification-worker.mjs", import.meta.url)) {
    this.#script = script;
    setFlagsFromString(CLEAR_MEMORY_IN_SMALL_STEPS);
  }

  /** Number of packages that are being verified or waiting. */
  get waiting(): number {
    return this.#waiting;
  }

  /**
   * Starts the thread before it is needed, because that takes as long as verifying a short show. Only call this at the
   * start of the program.
   */
  prepare(): void {
    this.#startedWorker(AT_PROGRAM_START).unref();
    this.#endWorkerLater();
  }

  async verifyShowPackage(
    archive: Uint8Array,
    options: ShowPackageVerificationOptions,
  ): Promise<VerifiedShowPackage> {
    return withQlabDocuments(await this.#verify(archive, () => admissionRequest(options)));
  }

  /** The same verification if the cues aren't needed. */
  async verifyManifest(
    archive: Uint8Array,
    options: ShowPackageVerificationOptions,
  ): Promise<ShowPackageManifestV1> {
    const request = () => ({ ...admissionRequest(options), isForList: true });
    return (await this.#verify(archive, request)).manifest;
  }

  async verifyShowPackageOrdering(
    archive: Uint8Array,
    { trustSet }: { readonly trustSet: ShowPackageTrustSet },
  ): Promise<ShowPackageOrdering> {
    return orderingOf(await this.#verify(archive, () => ({ trustSet, admission: null, isForList: false })));
  }

  /** Calls `request` only when the verification starts, because it contains the current time. */
  async #verify(
    archive: Uint8Array,
    request: () => Omit<VerificationRequest, "archive" | "cues">,
  ): Promise<ProvenShowPackage> {
    this.#waiting += 1;
    try {
      return await this.#queue.run(async () => {
        const shared = await inSharedMemory(archive);
        return this.#ask({ archive: shared, ...request() });
      });
    } finally {
      this.#waiting -= 1;
    }
  }

  async #ask(request: Omit<VerificationRequest, "cues">): Promise<ProvenShowPackage> {
    clearTimeout(this.#idleTimer);
    const worker = this.#startedWorker();
    const { port1: cues, port2 } = new MessageChannel();
    worker.ref();
    try {
      worker.postMessage({ ...request, cues: port2 } satisfies VerificationRequest, [port2]);
      const [answer] = (await once(worker, "message")) as [VerificationAnswer];
      if (!answer.ok) throw restoreError(answer.error);
      return await withCues(answer.content, cues);
    } finally {
      cues.close();
      worker.unref();
      this.#endWorkerLater();
    }
  }

  #startedWorker(resourceLimits: ResourceLimits = {}): Worker {
    if (this.#worker) return this.#worker;
    leaveMissingFolder();
    const worker = new Worker(this.#script, { resourceLimits });
    const forget = () => {
      if (this.#worker === worker) this.#worker = null;
    };
    worker.on("error", forget).on("exit", forget);
    this.#worker = worker;
    return worker;
  }

  /** Ends an idle thread, because it would keep the memory of a large package. */
  #endWorkerLater(): void {
    this.#idleTimer = setTimeout(() => {
      void this.#worker?.terminate();
      this.#worker = null;
    }, IDLE_MS).unref();
  }
}

function admissionRequest({
  dodazezevVersion,
  trustSet,
  now = Date.now,
  trustedWallClock = null,
}: ShowPackageVerificationOptions): Omit<VerificationRequest, "archive" | "cues"> {
  return { trustSet, admission: { dodazezevVersion, now: now(), trustedWallClock }, isForList: false };
}

// Both functions pause after each step, so that the operator's commands are handled in between.

async function inSharedMemory(archive: Uint8Array): Promise<Uint8Array> {
  if (archive.buffer instanceof SharedArrayBuffer) return archive;
  const shared = new Uint8Array(new SharedArrayBuffer(archive.byteLength));
  for (let start = 0; start < archive.byteLength; start += COPY_STEP_BYTES) {
    shared.set(archive.subarray(start, start + COPY_STEP_BYTES), start);
    await setImmediate();
  }
  return shared;
}

async function withCues(content: ProvenShowPackage, port: MessagePort): Promise<ProvenShowPackage> {
  const cues: ShowPackageCueV1[] = [];
  const lines: ProjectionPayloadLine[] = [];
  const known = new Map<string, string>();
  // The worker sends all cues before its answer, so they are waiting at the port by now.
  for (;;) {
    const received: { readonly message: CueSlice } | undefined = receiveMessageOnPort(port);
    if (!received) break;
    for (const cue of received.message) shareStrings(cue, known);
    cues.push(...received.message);
    lines.push(...received.message.map(projectionLineOf));
    await setImmediate();
  }
  return { ...content, cues: { ...content.cues, cues }, payload: { ...content.payload, lines } };
}

/** Replaces equal strings by a single one. A received message contains a copy for each of thousands of cues. */
function shareStrings(cue: ShowPackageCueV1, known: Map<string, string>): void {
  for (const field of ["sourceRevisionId", "sourceLanguage", "kind", "roleLabel"] as const) {
    const text = cue[field];
    if (text === null) continue;
    const shared = known.get(text) ?? text;
    known.set(shared, shared);
    Object.assign(cue, { [field]: shared });
  }
}

/** No thread can start in a folder that has disappeared. The program may have been started from a USB stick. */
function leaveMissingFolder(): void {
  try {
    statSync(process.cwd());
  } catch {
    process.chdir("/");
  }
}
