/*
 * Compares verification in a separate thread with the same verification done directly, using a
 * worker script that is bundled for the test. Most tests share one `VerificationThread`, so its
 * worker and the last result kept there carry over from one test to the next. The last tests start
 * threads of their own, with a script that changes the priority first or with one that doesn't
 * exist.
 */
import { readdirSync, rmSync } from "node:fs";
import { getPriority } from "node:os";
import { setImmediate } from "node:timers/promises";
import { afterAll, afterEach, beforeAll, expect, test, vi } from "vitest";
import { buildVerificationWorker } from "../../../../tools/build-program";
import { makeShowPackage } from "../../../../tools/sample-show/make-show-package";
import { sampleShow } from "../../../../tools/sample-show/sample-show";
import { createSigningKey } from "../../../../tools/sample-show/signing-key";
import { verifyShowPackage, verifyShowPackageOrdering } from "./package-verifier";
import { ShowPackageArchiveError } from "./show-package-archive-error";
import { ShowPackageVerificationError } from "./show-package-verification-error";
import { VerificationThread } from "./verification-thread";

// Within the repository, so that the script finds its packages.
const folder = `build/verification-thread-test-${process.pid}`;
const key = createSigningKey();
const options = { dodazezevVersion: "1.0.0", trustSet: key.trustSet };
/**
 * 600 cues don't fit in one slice of 250, so they arrive as 250, 250 and 100 and have to be joined
 * in order.
 */
const archive = makeShowPackage(sampleShow({ cueCount: 600 }), key);
const shared = new Uint8Array(new SharedArrayBuffer(archive.byteLength));
shared.set(archive);
let script: URL;
let thread: VerificationThread;

beforeAll(async () => {
  script = await buildVerificationWorker(folder);
  thread = new VerificationThread(script);
});
// Also runs after a failed test, so that fake timers can't stop the idle timer of later ones.
afterEach(() => {
  vi.useRealTimers();
});
afterAll(() => rmSync(folder, { recursive: true }));

test("gives the same results as a verification in the main thread", async () => {
  expect(await thread.verifyShowPackage(archive, options)).toEqual(verifyShowPackage(archive, options));
  // The worker still has the proof from the line above and only repeats the admission. The
  // ordering below has no admission, so it is verified from scratch.
  expect(await thread.verifyManifest(archive, options)).toEqual(verifyShowPackage(archive, options).manifest);
  expect(await thread.verifyShowPackageOrdering(archive, options)).toEqual(
    verifyShowPackageOrdering(archive, options),
  );
});

test("verifies an archive in shared memory without a copy", async () => {
  const { archiveSha256 } = await thread.verifyShowPackage(shared, options);
  expect(archiveSha256).toBe(verifyShowPackage(archive, options).archiveSha256);
});

test("a second verification of the same show checks the current time again", async () => {
  await thread.verifyShowPackage(archive, options);
  expect(await thread.verifyShowPackage(archive, options)).toEqual(verifyShowPackage(archive, options));
  const later = { ...options, now: () => Date.parse("2999-01-01") };
  await expect(thread.verifyShowPackage(archive, later)).rejects.toMatchObject({ code: "package_expired" });
  // A different trust set makes `isProofOf` false, so the kept result isn't used and the signing
  // key is looked up again.
  const distrustful = { ...options, trustSet: {} };
  await expect(thread.verifyShowPackage(archive, distrustful)).rejects.toMatchObject({
    code: "package_signing_key_untrusted",
  });
});

test("answers in the order of the calls, with the errors as they were thrown", async () => {
  const answers: unknown[] = [];
  const note = (answer: unknown) => answers.push(answer);
  await Promise.all([
    thread.verifyShowPackage(archive, options).then(() => note("accepted")),
    thread.verifyShowPackage(new Uint8Array(3), options).catch(note),
    thread.verifyShowPackage(archive, { ...options, now: () => Date.parse("2999-01-01") }).catch(note),
    thread.verifyShowPackageOrdering(archive, options).then(() => note("accepted")),
  ]);
  expect(answers).toEqual([
    "accepted",
    new ShowPackageArchiveError("archive_eocd_missing", "ZIP end-of-central-directory record is missing."),
    new ShowPackageVerificationError("package_expired", "Show package has expired."),
    "accepted",
  ]);
  // Checks class and code separately, because an error loses both on its way between threads and
  // `restoreError` has to rebuild them.
  expect(answers[1]).toBeInstanceOf(ShowPackageArchiveError);
  expect(answers[2]).toMatchObject({ code: "package_expired" });
});

test("a show is verified to its end, even if the thread was about to end because it was idle", async () => {
  // Leaves `setImmediate` real, because the test and the thread's own code wait for it.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  await thread.verifyShowPackage(archive, options);
  // The shared archive skips the copying, which would pause before the idle timer is cleared.
  const verified = thread.verifyShowPackage(shared, options);
  await setImmediate();
  // As long as the idle time. If the timer of the first verification were still running, it would
  // end the worker now.
  vi.advanceTimersByTime(10_000);
  expect((await verified).cues.cues).toHaveLength(600);
});

// A larger number means a lower priority. This has to run before the tests below, because their
// worker with priority 12 stays for a while and would be counted too.
test("leaves the processor to the running show", async () => {
  await thread.verifyShowPackage(archive, options);
  expect(threadPriorities().filter((priority) => priority > getPriority())).toHaveLength(1);
});

test.each([
  { name: "may raise it", rule: "" },
  { name: "may not change it", rule: 'os.setPriority = () => { throw new Error("EACCES"); };' },
])("verifies a show with the low priority of a program that $name", async ({ rule }) => {
  // The import of the worker script is dynamic because a static one would run before these
  // statements. `syncBuiltinESMExports` passes the replaced function on to named imports of
  // `node:os`.
  const code = `
    import { syncBuiltinESMExports } from "node:module";
    import os from "node:os";
    os.setPriority(12);
    ${rule}
    syncBuiltinESMExports();
    await import("${script}");`;
  const slow = new VerificationThread(new URL(`data:text/javascript,${encodeURIComponent(code)}`));
  await slow.verifyShowPackage(archive, options);
  // The worker takes the larger of 5 and 12, so 12 remains in both cases. The idle thread still
  // exists at this point.
  expect(threadPriorities()).toContain(12);
});

test("reports a script that cannot run, and does not wait for ever", async () => {
  const broken = new VerificationThread(new URL("missing.mjs", import.meta.url));
  await expect(broken.verifyShowPackage(archive, options)).rejects.toThrow("missing.mjs");
  // The failed worker was forgotten, so this call starts another and gets its error, instead of
  // waiting for a thread that has ended.
  await expect(broken.verifyShowPackage(archive, options)).rejects.toThrow("missing.mjs");
});

/**
 * Linux lists each thread of the process here by its ID, and `getPriority` accepts such an ID.
 */
function threadPriorities(): readonly number[] {
  return readdirSync("/proc/self/task").map((id) => getPriority(Number(id)));
}
