/*
 * Tests the log against real files in a temporary folder that is new for each test. A test
 * typically records something, waits until the queue is written, and then compares either the
 * parsed records or the raw file. Only the `performance` clock is faked, so the five-second limits
 * pass when a test advances the time, while the disk and the queue work in real time. Several
 * tests prepare or damage the files first, to check size limits, links and invalid lines.
 */
import { link, mkdir, readdir, readFile, rename, rm, symlink, writeFile } from "node:fs/promises";
import path from "node:path";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { recordsOf, settled } from "../../../tests/builders/diagnostics-records";
import { temporaryFolder } from "../../../tests/builders/temporary-folder";
import type { DodazezevSnapshot } from "../../common/contract/controller-snapshot";
import { DODAZEZEV_IPC } from "../../common/contract/requests/controller-requests";
import { LocalDiagnostics } from "./local-diagnostics";

const ipc = DODAZEZEV_IPC;
/**
 * Tests fill files to just below or just above this size, at which the log stops growing or
 * refuses to be read.
 */
const MAX_BYTES = 262_144;

let userData: string;
let folder: string;
let log: LocalDiagnostics;
beforeEach(() => {
  // The log measures repetitions and pauses with `performance.now()`. Faking the other timers,
  // too, would stop `setImmediate`, which starts the writing, and the time-out of `flush`.
  vi.useFakeTimers({ toFake: ["performance"] });
  userData = temporaryFolder();
  folder = path.join(userData, "diagnostics-v1");
  log = new LocalDiagnostics(userData, "production · 42 · 0123456789ab");
});
afterEach(() => void vi.useRealTimers());

const file = (name = "current.jsonl") => path.join(folder, name);

const written = () => recordsOf(log);

test("a record is one line with its members in order", async () => {
  // The context names the reason before the exit code, but the line has them the other way round:
  // the order comes from the log, not from the caller.
  log.record("renderer_gone", "failed", "DODAZEZEV_QLAB_FOLLOWING", { reason: "killed", exitCode: 9 });
  await settled(log);
  expect(await readFile(file(), "utf8")).toMatch(
    /^\{"timestamp":"[-\dT:.]{23}Z","build":"production · 42 · 0123456789ab","runId":"[-0-9a-f]{36}","operation":"renderer_gone","result":"failed","supportCode":"DODAZEZEV_QLAB_FOLLOWING","exitCode":9,"reason":"killed"\}\n$/,
  );
});

// The second label differs from the one in `beforeEach` only by the leading zero of its number,
// which is enough to refuse the whole label.
test.each([
  { label: "production · —", build: "production · —" },
  { label: "production · 042 · 0123456789ab", build: "unavailable" },
  { label: "Hamlet's build", build: "unavailable" },
])("the build label $label is written as $build", async ({ label, build }) => {
  log = new LocalDiagnostics(userData, label);
  log.record("startup", "started");
  await settled(log);
  expect((await log.readUploadStorage()).records).toMatchObject([{ build }]);
});

test("only known words, codes and places are written", async () => {
  // An unknown operation or result drops the record, and so does a cancelled search, because
  // searching isn't a critical operation. An unknown support code only falls back to
  // DODAZEZEV_FAILED.
  log.record("Hamlet", "failed");
  log.record("startup", "Hamlet");
  log.record(ipc.searchCues.name, "cancelled");
  log.record("startup", "failed", "DODAZEZEV_HAMLET");
  // Of these values, just the exit code and the state are accepted. An exit code may be negative,
  // but a line may not, and an attempt has to be a whole number.
  const context = { attempt: 1.5, line: -1, exitCode: -1, source: "Hamlet", reason: "Hamlet", state: "live" };
  // Spreading a second object gets the additional `text` past the type check, as could happen with
  // a wider object at run time.
  log.record("child_gone", "failed", undefined, { ...context, ...{ text: "Hamlet" } });
  expect(await written()).toEqual([
    { operation: "startup", result: "failed", supportCode: "DODAZEZEV_FAILED" },
    {
      operation: "child_gone",
      result: "failed",
      supportCode: "DODAZEZEV_FAILED",
      exitCode: -1,
      state: "live",
    },
  ]);
});

test("a failure that repeats within five seconds is written once, progress every time", async () => {
  const admission = "DODAZEZEV_DOZ_LEASE_LEASE_ADMISSION_TRANSIENT_HTTP_503";
  const failTwice = () => {
    log.record("renderer_gone", "failed", undefined, { source: "controller" });
    log.record("renderer_gone", "failed", undefined, { source: "controller" });
  };
  // The source is part of the key that detects repetitions, so the second controller failure is
  // dropped but the projection failure after it is written.
  failTwice();
  log.record("renderer_gone", "failed", undefined, { source: "projection" });
  log.record("console:control", "failed", admission);
  // Has another operation and result than the line before, yet is dropped, because refused
  // admissions are compared by their code alone.
  log.record(ipc.unlockShow.name, "doz_unlock_failed", admission);
  log.record("startup", "completed");
  log.record("startup", "completed");
  // Exactly 5000 ms is enough, as a failure is dropped only while less time has passed. The first
  // failure of the next pair is written, and the second is a repetition again.
  vi.advanceTimersByTime(5000);
  failTwice();
  expect(await written()).toMatchObject([
    { source: "controller" },
    { source: "projection" },
    { operation: "console:control" },
    { result: "completed" },
    { result: "completed" },
    { source: "controller" },
  ]);
});

test("no more than 128 lines wait in memory", async () => {
  // The loop never yields, so no line leaves the queue before all 130 calls are made, and the last
  // two are dropped. "changed" counts as progress; a failure would be dropped as a repetition
  // instead.
  for (let count = 0; count < 130; count += 1) log.record("startup", "changed");
  expect(await written()).toHaveLength(128);
});

// In the first case, attempt 5 fails. The success of attempt 4 is older and clears nothing,
// attempt 6 is recorded as the recovery with the remembered code, and attempt 7 finds no failure
// left and isn't recorded. In the last case, only the plain `false` counts as a failure.
test.each([
  {
    name: "a success after a failure is a recovery",
    replies: [
      [5, { ok: false, code: "not_ready", diagnosticCode: "DODAZEZEV_LOGIN_UNEXPECTED_FAILURE" }],
      [4, { ok: true, code: "ok" }],
      [6, { ok: true, code: "ok" }],
      [7, { ok: true, code: "ok" }],
    ],
    records: [
      ["not_ready", "DODAZEZEV_LOGIN_UNEXPECTED_FAILURE"],
      ["recovered", "DODAZEZEV_LOGIN_UNEXPECTED_FAILURE"],
    ],
  },
  {
    name: "a status can report the failure",
    replies: [
      [1, { status: "partial" }],
      [2, { status: "blocked" }],
      [3, { status: "ready" }],
    ],
    records: [
      ["partial", "DODAZEZEV_PARTIAL"],
      ["failed", "DODAZEZEV_FAILED"],
      ["recovered", "DODAZEZEV_FAILED"],
    ],
  },
  {
    name: "other replies are not recorded",
    replies: [
      [1, "Hamlet"],
      [2, undefined],
      [3, { cues: ["Hamlet"] }],
      [4, { ok: false, code: "cancelled" }],
      [5, false],
    ],
    records: [["failed", "DODAZEZEV_FAILED"]],
  },
] as const)("$name", async ({ replies, records }) => {
  // Opening the projection isn't a critical operation, so its ordinary successes and cancellations
  // leave no record.
  for (const [attempt, reply] of replies) log.observeResult(ipc.openProjection.name, reply, { attempt });
  expect(await written()).toMatchObject(records.map(([result, supportCode]) => ({ result, supportCode })));
});

test("the success and cancellation of critical requests are recorded, too", async () => {
  log.observeResult(ipc.signIn.name, { ok: true, code: "ok" });
  log.observeResult(ipc.signIn.name, { ok: false, code: "cancelled" });
  expect(await written()).toMatchObject([{ result: "completed" }, { result: "cancelled" }]);
});

test("each main state is written when it changes", async () => {
  // Contains just the members that `observeState` reads, hence the cast.
  const snapshot = (phase: string) =>
    ({
      cloudStatus: "signed_out",
      phoneControl: { status: "disconnected" },
      localStatus: "ready",
      phase,
    }) as DodazezevSnapshot;
  // Nothing is known before the first snapshot, so it writes all four states. The second one is
  // equal and writes none, and the third writes only the changed phase.
  log.observeState(snapshot("package_ready"));
  log.observeState(snapshot("package_ready"));
  log.observeState(snapshot("live"));
  expect(await written()).toMatchObject([
    { operation: "state:cloud", state: "signed_out" },
    { operation: "state:phone", state: "disconnected" },
    { operation: "state:local", state: "ready" },
    { operation: "state:performance", state: "package_ready" },
    { operation: "state:performance", state: "live" },
  ]);
});

test("a full log is renamed, and reserves space for fatal errors", async () => {
  await mkdir(folder);
  await writeFile(file("previous.jsonl"), "older\n");
  // Leaves 2048 bytes free. The fatal error still goes into this file, whereas the ordinary record
  // below makes the log start a new one.
  const full = "x".repeat(MAX_BYTES - 2048);
  await writeFile(file(), full);
  log.recordFatal("uncaught_exception", new TypeError("Hamlet"));
  // There is nothing to wait for, because a fatal error is written before `recordFatal` returns.
  const last = (await readFile(file(), "utf8")).slice(full.length);
  expect(JSON.parse(last)).toMatchObject({
    operation: "uncaught_exception",
    result: "failed",
    supportCode: "DODAZEZEV_UNCAUGHT_EXCEPTION",
    source: "main",
    reason: "TypeError",
  });
  expect(last).not.toContain("Hamlet");

  log.record("startup", "started");
  await settled(log);
  // The full log, including the fatal line, has replaced the older one.
  expect(await readFile(file("previous.jsonl"), "utf8")).toBe(full + last);
  // One record and the empty text after its line break.
  expect((await readFile(file(), "utf8")).split("\n")).toHaveLength(2);
});

test("a fatal error creates no file and never exceeds the size limit", async () => {
  log.recordFatal("unhandled_rejection", "Hamlet");
  // Ordinary records create the folder when it is needed, but a fatal error is written only if the
  // log already exists.
  expect(await readdir(userData)).toEqual([]);
  await mkdir(folder);
  // No record fits into the remaining ten bytes, so the file must stay as it is.
  await writeFile(file(), "x".repeat(MAX_BYTES - 10));
  log.recordFatal("unhandled_rejection", "Hamlet");
  expect(await readFile(file(), "utf8")).toHaveLength(MAX_BYTES - 10);
});

test.each([
  {
    name: "a folder that is a link",
    spoil: async (elsewhere: string) => symlink(elsewhere, folder),
  },
  {
    name: "a log that is a link",
    spoil: async (elsewhere: string) => {
      await mkdir(folder);
      await symlink(path.join(elsewhere, "current.jsonl"), file());
    },
  },
  {
    name: "a log with a second hard link",
    // A hard link can't be told from an ordinary file by its type, unlike the symbolic links
    // above.
    spoil: async (elsewhere: string) => {
      await mkdir(folder);
      await link(path.join(elsewhere, "current.jsonl"), file());
    },
  },
])("nothing is written through $name, and the log is off after three attempts", async ({ spoil }) => {
  const elsewhere = path.join(userData, "elsewhere");
  await mkdir(elsewhere);
  await writeFile(path.join(elsewhere, "current.jsonl"), "");
  await spoil(elsewhere);
  // Each round has one failed write of the queue, and three in a row turn the log off. The fatal
  // error takes a separate path to the disk, which must refuse the link as well.
  for (let failure = 0; failure < 3; failure += 1) {
    log.record("startup", "started");
    await settled(log);
    log.recordFatal("uncaught_exception", new Error());
    // Ends the pause after the failed write. Otherwise the next record would be dropped without an
    // attempt and the failures would never add up to three.
    vi.advanceTimersByTime(5000);
  }
  expect(await readFile(path.join(elsewhere, "current.jsonl"), "utf8")).toBe("");
  await expect(log.readUploadStorage()).rejects.toThrow("Unsafe diagnostics");

  // With the link removed, a new folder could be created and written. That there are still no
  // records shows that the log itself is off.
  await rename(elsewhere, path.join(userData, "gone"));
  await rm(folder, { recursive: true });
  log.record("startup", "started");
  expect(await written()).toEqual([]);
});

test("the folder is opened after everything was written, and all failures have the same code", async () => {
  log.record("startup", "started");
  const seen: string[] = [];
  // Reads the file at the moment the folder would be shown, which proves that the waiting line was
  // written before. The empty text reports success.
  await log.openLocation(async (opened) => {
    seen.push(await readFile(path.join(opened, "current.jsonl"), "utf8"));
    return "";
  });
  expect(seen).toEqual([expect.stringContaining("startup")]);

  const refusal = log.openLocation(async () => `No program opens ${folder}`);
  // The expression matches the whole message, so the folder's path from the error text can't be
  // part of it.
  await expect(refusal).rejects.toThrow(/^DODAZEZEV_DIAGNOSTICS_OPEN_FAILED$/);
  expect((await written()).at(-1)).toEqual({
    operation: "diagnostics_open",
    result: "failed",
    supportCode: "DODAZEZEV_DIAGNOSTICS_OPEN_FAILED",
  });
});

test("the upload reads both logs and its receipt, and skips invalid lines", async () => {
  // Reading also creates the folder, which is why the next lines can write files without `mkdir`.
  expect(await log.readUploadStorage()).toEqual({ records: [], receipt: null });
  // The first line is valid and the second is cut off. The third is valid JSON, but is longer than
  // 2048 characters with its quotation marks and is skipped for its length.
  await writeFile(file("previous.jsonl"), `{"a":1}\n{"b":\n"${"x".repeat(2048)}"\n`);
  await writeFile(file(), '{"c":3}');
  // A temporary file from an interrupted save must not prevent the next one.
  await writeFile(file("delivery-v1.tmp"), "left behind");
  await log.saveUploadReceipt({ sent: ["a"] });
  await log.saveUploadReceipt({ sent: ["a", "c"] });
  expect(await log.readUploadStorage()).toEqual({
    records: [{ a: 1 }, { c: 3 }],
    receipt: { sent: ["a", "c"] },
  });
  expect(await readdir(folder)).not.toContain("delivery-v1.tmp");
  // A single byte above the limit makes the whole read fail; the content isn't shortened to fit.
  await writeFile(file(), "x".repeat(MAX_BYTES + 1));
  await expect(log.readUploadStorage()).rejects.toThrow("Unsafe diagnostic delivery storage");
});
