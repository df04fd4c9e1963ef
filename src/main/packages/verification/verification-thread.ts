import { once } from "node:events";
import { setImmediate } from "node:timers/promises";
import { setFlagsFromString } from "node:v8";
import { MessageChannel, type MessagePort, receiveMessageOnPort, Worker } from "node:worker_threads";
import type { ProjectionPayloadLine } from "@lanternquill/projection-core/captions/payload";
import type { ShowPackageCueV1 } from "@lanternquill/projection-core/show-package/documents";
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

/** Verifies packages while a show may be live. An archive must stay as it is until the answer is there. */
export type ShowPackageVerifier = {
  readonly verifyShowPackage: (
    archive: Uint8Array,
    options: ShowPackageVerificationOptions,
  ) => Promise<VerifiedShowPackage>;
  readonly verifyShowPackageOrdering: (
    archive: Uint8Array,
    options: { readonly trustSet: ShowPackageTrustSet },
  ) => Promise<ShowPackageOrdering>;
};

const COPY_STEP_BYTES = 1024 * 1024;
const IDLE_MS = 10_000;

/**
 * Lets the main thread clear its young memory between two events as soon as 5 percent are used, not 80: all at once,
 * the cues of a long show would hold up the operator's "next" for several frames.
 */
const CLEAR_MEMORY_IN_SMALL_STEPS = "--minor-gc-task-trigger=5";

/**
 * Verifies in a thread of its own, one package after the other in the order of the calls. An archive in
 * shared memory (SharedArrayBuffer) is verified where it lies; any other is copied first.
 */
export class VerificationThread implements ShowPackageVerifier {
  readonly #script: URL;
  readonly #queue = new SerialQueue();
  #worker: Worker | null = null;
  #idleTimer: NodeJS.Timeout | undefined;

  constructor(script = new URL("./verification-worker.mjs", import.meta.url)) {
    this.#script = script;
    setFlagsFromString(CLEAR_MEMORY_IN_SMALL_STEPS);
  }

  async verifyShowPackage(
    archive: Uint8Array,
    { dodazezevVersion, trustSet, now = Date.now, trustedWallClock = null }: ShowPackageVerificationOptions,
  ): Promise<VerifiedShowPackage> {
    const content = await this.#verify(archive, trustSet, () => ({
      dodazezevVersion,
      now: now(),
      trustedWallClock,
    }));
    return withQlabDocuments(content);
  }

  async verifyShowPackageOrdering(
    archive: Uint8Array,
    { trustSet }: { readonly trustSet: ShowPackageTrustSet },
  ): Promise<ShowPackageOrdering> {
    return orderingOf(await this.#verify(archive, trustSet, () => null));
  }

  #verify(
    archive: Uint8Array,
    trustSet: ShowPackageTrustSet,
    admission: () => VerificationRequest["admission"],
  ): Promise<ProvenShowPackage> {
    return this.#queue.run(async () => {
      const shared = await inSharedMemory(archive);
      return this.#ask({ archive: shared, trustSet, admission: admission() });
    });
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
      this.#idleTimer = setTimeout(() => this.#endWorker(), IDLE_MS).unref();
    }
  }

  #startedWorker(): Worker {
    if (this.#worker) return this.#worker;
    const worker = new Worker(this.#script);
    const forget = () => {
      if (this.#worker === worker) this.#worker = null;
    };
    worker.on("error", forget).on("exit", forget);
    this.#worker = worker;
    return worker;
  }

  // An idle thread would keep the memory that a big package needed.
  #endWorker(): void {
    void this.#worker?.terminate();
    this.#worker = null;
  }
}

// With a pause after each step, in which the operator's "next" is served.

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
  for (;;) {
    const received: { readonly message: CueSlice } | undefined = receiveMessageOnPort(port);
    if (!received) break;
    cues.push(...received.message);
    lines.push(...received.message.map(projectionLineOf));
    await setImmediate();
  }
  return { ...content, cues: { ...content.cues, cues }, payload: { ...content.payload, lines } };
}
