import { once } from "node:events";
import { setImmediate } from "node:timers/promises";
import { MessageChannel, type MessagePort, receiveMessageOnPort, Worker } from "node:worker_threads";
import type { ShowPackageCueV1 } from "@lanternquill/projection-core/show-package/documents";
import { SerialQueue } from "../../disk/serial-queue";
import { parseJson } from "./package-document";
import { buildProjectionPayload } from "./package-payload";
import type { ShowPackageTrustSet, ShowPackageVerificationOptions } from "./package-verifier";
import {
  type CueSlice,
  restoreError,
  type VerificationAnswer,
  type VerificationRequest,
  type VerifiedContent,
} from "./verification-messages";
import { orderingOf, type ShowPackageOrdering, type VerifiedShowPackage } from "./verified-show-package";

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
    const { qlabDocuments, ...documents } = content;
    return withQlabDocuments(
      { ...documents, payload: buildProjectionPayload(documents.cues.cues) },
      qlabDocuments,
    );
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
  ): Promise<VerifiedContent> {
    return this.#queue.run(async () => {
      const shared = await inSharedMemory(archive);
      return this.#ask({ archive: shared, trustSet, admission: admission() });
    });
  }

  async #ask(request: Omit<VerificationRequest, "cues">): Promise<VerifiedContent> {
    clearTimeout(this.#idleTimer);
    const worker = this.#startedWorker();
    const { port1: cues, port2 } = new MessageChannel();
    worker.ref();
    try {
      worker.postMessage({ ...request, cues: port2 } satisfies VerificationRequest, [port2]);
      const [answer] = (await once(worker, "message")) as [VerificationAnswer];
      if (!answer.ok) throw restoreError(answer.error);
      await receiveCues(cues, answer.content.cues.cues);
      return answer.content;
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

async function receiveCues(port: MessagePort, cues: ShowPackageCueV1[]): Promise<void> {
  for (;;) {
    const received: { readonly message: CueSlice } | undefined = receiveMessageOnPort(port);
    if (!received) return;
    cues.push(...received.message);
    await setImmediate();
  }
}

/** Adds the documents so that each is unpacked when it is first read. */
function withQlabDocuments(
  verified: VerifiedShowPackage,
  documents: VerifiedContent["qlabDocuments"],
): VerifiedShowPackage {
  for (const [name, json] of Object.entries(documents)) {
    const property = { enumerable: true, configurable: true };
    Object.defineProperty(verified, name, {
      ...property,
      get() {
        const value = parseJson(Buffer.from(json), name);
        Object.defineProperty(verified, name, { ...property, value });
        return value;
      },
    });
  }
  return verified;
}
