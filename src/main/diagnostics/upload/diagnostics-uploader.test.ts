/*
 * Runs the uploader on a real log in a temporary folder, against the practice cloud or a list of
 * prepared answers. Most tests call `runOnce` themselves and move the variable `now`, which the
 * uploader reads as its clock. The receipt in the log carries the delay and the delivered ids from
 * one run to the next. Only the test of the schedule uses fake timers and a store without records.
 */
import type { DodazezevDiagnosticBatch } from "@lanternquill/projection-core/support/diagnostics-report";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { settled } from "../../../../tests/builders/diagnostics-records";
import { temporaryFolder } from "../../../../tests/builders/temporary-folder";
import { type PracticeCloud, startPracticeCloud } from "../../../../tools/practice-cloud/practice-cloud";
import { createSigningKey } from "../../../../tools/sample-show/signing-key";
import { DODAZEZEV_IPC } from "../../../common/contract/requests/controller-requests";
import { LocalDiagnostics } from "../local-diagnostics";
import { DiagnosticsUploader, type DiagnosticsUploaderOptions } from "./diagnostics-uploader";

const MINUTE_MS = 60_000;
const DAY_MS = 24 * 60 * MINUTE_MS;

let log: LocalDiagnostics;
let now: number;
beforeEach(() => {
  // The label needs a channel, a build number and a revision, or `projectDiagnosticReport` returns
  // null for every line.
  log = new LocalDiagnostics(temporaryFolder(), "production · 42 · 0123456789ab");
  // Starts at the real time because the log stamps its records with the real clock, and reports
  // must be recent.
  now = Date.now();
});
afterEach(() => void vi.useRealTimers());

function uploaderOf(options: Partial<DiagnosticsUploaderOptions>): DiagnosticsUploader {
  return new DiagnosticsUploader({
    store: log,
    apiOrigin: "https://api.example.com",
    isOnline: () => true,
    now: () => now,
    // Without chance, the tests can expect exact delays.
    random: () => 0,
    ...options,
  });
}

async function fail(times: number): Promise<void> {
  // Every failure gets its own code, from 500 upwards, so that the reports can be told apart. The
  // message stands for private text that must not leave the computer.
  const [name, reply] = [DODAZEZEV_IPC.refreshCloudPackages.name, { ok: false, code: "cloud_sync_failed" }];
  for (let index = 0; index < times; index += 1) {
    const diagnosticCode = `DODAZEZEV_PACKAGE_LIST_TRANSIENT_HTTP_${500 + index}`;
    log.observeResult(name, { ...reply, diagnosticCode, message: "Hamlet" }, { attempt: 7, elapsedMs: 30 });
  }
  await settled(log);
}

/** A service that answers each upload with the next of these answers, and stores the uploads. */
function serviceThatAnswers(...answers: readonly (Response | Error)[]) {
  const uploads: string[][] = [];
  const request = async (_url: unknown, { body }: RequestInit = {}): Promise<Response> => {
    const { reports }: DodazezevDiagnosticBatch = JSON.parse(String(body));
    // The number of earlier uploads is the index of the answer, so this has to come before the
    // push.
    const answer = answers[uploads.length];
    uploads.push(reports.map(({ id }) => id));
    // When the answers run out, the request fails as it would without a network.
    if (!answer || answer instanceof Error) throw answer ?? new Error("Nobody is there.");
    return answer;
  };
  return { uploads, request: request as typeof fetch };
}

const refusal = (retryAfter?: string) =>
  new Response("No.", { status: 503, ...(retryAfter && { headers: { "retry-after": retryAfter } }) });
const accepted = () => new Response(null, { status: 204 });

test("each failure is sent once, ten at a time, and without private data", async () => {
  const cloud: PracticeCloud = await startPracticeCloud({ signingKey: createSigningKey() });
  const uploader = uploaderOf({
    // Keeps only the path of the address, so that the upload reaches the practice cloud although
    // the uploader is set to another origin.
    request: (url, init) => fetch(new URL(new URL(String(url)).pathname, cloud.apiBaseUrl), init),
  });
  try {
    // Neither this record nor the next one may appear among the reports, which are the twelve from
    // `fail` alone.
    log.record("startup", "completed");
    log.record("console:control", "failed", "DODAZEZEV_DOZ_OFFLINE_PASSWORD_MISMATCH");
    await fail(12);
    // Twelve failures make one batch of ten and one of two. The third run finds nothing left to
    // send.
    const outcomes = [await uploader.runOnce(), await uploader.runOnce(), await uploader.runOnce()];
    expect(outcomes).toEqual(["sent", "sent", "idle"]);
    expect(cloud.reports.map(({ code }) => Number(code.slice(-3)))).toEqual(
      Array.from({ length: 12 }, (_, index) => 500 + index),
    );
    // `toEqual` rejects additional properties, so the run id, the attempt and the message can't
    // have been sent.
    expect(cloud.reports[0]).toEqual({
      id: expect.any(String),
      occurredAt: expect.any(String),
      channel: "production",
      build: 42,
      revision: "0123456789ab",
      area: "sync",
      result: "failed",
      code: "DODAZEZEV_PACKAGE_LIST_TRANSIENT_HTTP_500",
      elapsedMs: 30,
    });
  } finally {
    await cloud.close();
  }
});

// The service can lengthen the delay, but to no more than a day: 99999999 seconds would be over
// three years. A date that has passed counts as no request, so the uploader's own minute applies.
test.each([
  { name: "a refusal", answer: refusal(), delayMs: MINUTE_MS, serverDeferred: false },
  { name: "no answer", answer: new Error("No network."), delayMs: MINUTE_MS, serverDeferred: false },
  {
    name: "a requested delay of two minutes",
    answer: refusal("120"),
    delayMs: 2 * MINUTE_MS,
    serverDeferred: true,
  },
  { name: "a requested delay of years", answer: refusal("99999999"), delayMs: DAY_MS, serverDeferred: true },
  {
    name: "a date in the past",
    answer: refusal("Wed, 21 Oct 2015 07:28:00 GMT"),
    delayMs: MINUTE_MS,
    serverDeferred: false,
  },
])(
  "after $name the same reports are sent again, but not too soon",
  async ({ answer, delayMs, serverDeferred }) => {
    await fail(2);
    const { uploads, request } = serviceThatAnswers(answer, accepted());
    const uploader = uploaderOf({ request });
    expect(await uploader.runOnce()).toBe("retry");
    expect((await log.readUploadStorage()).receipt).toEqual({
      delivered: [],
      failures: 1,
      retryAt: now + delayMs,
      serverDeferred,
    });
    // One millisecond before `retryAt` is still too early, and `retryAt` itself is late enough.
    now += delayMs - 1;
    expect(await uploader.runOnce()).toBe("deferred");
    now += 1;
    expect(await uploader.runOnce()).toBe("sent");
    // The ids are hashes of the run and the report, so a repeated upload has the same ones.
    expect(uploads[1]).toEqual(uploads[0]);
    expect(await uploader.runOnce()).toBe("idle");
  },
);

test("the delay grows to a quarter of an hour", async () => {
  await fail(1);
  const uploader = uploaderOf(serviceThatAnswers());
  const delays: number[] = [];
  // Each round jumps to the time of the next attempt. Twelve rounds go beyond MAX_FAILURES, and
  // the delay must stay the same there, too.
  for (let failure = 1; failure <= 12; failure += 1) {
    await uploader.runOnce();
    const { retryAt } = (await log.readUploadStorage()).receipt as { retryAt: number };
    delays.push((retryAt - now) / MINUTE_MS);
    now = retryAt;
  }
  // The delay doubles from 1 to 8 minutes. The next step would be 16, which is limited to 15.
  expect(delays).toEqual([1, 2, 4, 8, ...Array(8).fill(15)]);
});

test.each([
  { name: "a failure of its own", answer: refusal(), outcome: "sent" },
  { name: "the service's request", answer: refusal("3600"), outcome: "deferred" },
])("a restored network ends the delay after $name: $outcome", async ({ answer, outcome }) => {
  await fail(1);
  let isOnline = true;
  const uploader = uploaderOf({ ...serviceThatAnswers(answer, accepted()), isOnline: () => isOnline });
  await uploader.runOnce();
  isOnline = false;
  // This run lets the uploader notice the outage. `now` stays the same, so only the restored
  // network can end the delay, and it doesn't end one that the service has requested.
  expect(await uploader.runOnce()).toBe("offline");
  isOnline = true;
  expect(await uploader.runOnce()).toBe(outcome);
});

test("a clock that was set back delays reports by at most a day", async () => {
  await fail(1);
  // Such a receipt remains when the clock is set back by days after a failure: its `retryAt` is
  // far ahead of the present time.
  await log.saveUploadReceipt({
    delivered: [],
    failures: 1,
    retryAt: now + 9 * DAY_MS,
    serverDeferred: true,
  });
  const uploader = uploaderOf(serviceThatAnswers(accepted()));
  expect(await uploader.runOnce()).toBe("deferred");
  now += DAY_MS;
  expect(await uploader.runOnce()).toBe("sent");
});

test("failures older than a week are not sent", async () => {
  await fail(1);
  // The additional minute covers the time between reading `now` in `beforeEach` and writing the
  // record.
  now += 7 * DAY_MS + MINUTE_MS;
  expect(await uploaderOf(serviceThatAnswers(accepted())).runOnce()).toBe("idle");
});

test("it reads the log every minute, but not while cues change, and not after it was stopped", async () => {
  vi.useFakeTimers();
  let isStageQuiet = true;
  const readUploadStorage = vi.fn(async () => ({ records: [], receipt: null }));
  const store = { readUploadStorage, saveUploadReceipt: async () => {} };
  const uploader = uploaderOf({ store, isStageQuiet: () => isStageQuiet });
  const looksAfter = async (seconds: number) => {
    await vi.advanceTimersByTimeAsync(seconds * 1000);
    return readUploadStorage.mock.calls.length;
  };
  uploader.start();
  // The results are running totals: none after 9 seconds, one after 10 and two after 70.
  expect([await looksAfter(9), await looksAfter(1), await looksAfter(60)]).toEqual([0, 1, 2]);
  isStageQuiet = false;
  // The read due at 130 seconds is held back. It follows within a second once the cues have ended,
  // not a minute later.
  expect(await looksAfter(100)).toBe(2);
  isStageQuiet = true;
  expect(await looksAfter(1)).toBe(3);
  uploader.wake();
  expect(await looksAfter(1)).toBe(4);
  uploader.stop();
  // Waking a stopped uploader must not start its timer again.
  uploader.wake();
  expect(await looksAfter(600)).toBe(4);
});

test.each(["http://api.example.com", "https://user@api.example.com", "https://api.example.com/logs", ""])(
  "nothing is sent to '%s'",
  (apiOrigin) => {
    // The constructor itself throws, so a wrong origin is noticed before any log is read.
    expect(() => uploaderOf({ apiOrigin })).toThrow("Invalid diagnostic origin");
  },
);
