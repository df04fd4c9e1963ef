/*
 * Connects all observers to a shell double and a real log, then checks which records result from
 * requests, page events and console output. Observation is set up before every test, because
 * handlers and windows that exist earlier aren't observed. Texts that must stay private contain a
 * common phrase, and reading the records also searches the written files for it. Opening a page
 * already produces a record, which therefore comes first in many expectations.
 */
import { readdir, readFile } from "node:fs/promises";
import path from "node:path";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { recordsOf } from "../../../tests/builders/diagnostics-records";
import { temporaryFolder } from "../../../tests/builders/temporary-folder";
import { ShellDouble } from "../../../tests/shell-double/shell-double";
import { DODAZEZEV_IPC } from "../../common/contract/requests/controller-requests";
import { rendererUrl } from "../../common/page-address";
import type { ConsoleMessage } from "../../shell/contract";
import { warnAndRethrow } from "../packages/cache/sealed-library";
import { LocalDiagnostics } from "./local-diagnostics";
import { observeApplication } from "./observe-application";

const ipc = DODAZEZEV_IPC;
/** Part of everything that could leak into the log. */
const SECRET = "To be, or not to be";

let userData: string;
let shell: ShellDouble;
let log: LocalDiagnostics;
beforeEach(() => {
  // Has to happen before `observeApplication` receives the console. Mocks installed later would
  // take the calls away from the log. They also keep the test output quiet.
  for (const writer of ["warn", "error", "info"] as const) vi.spyOn(console, writer).mockReturnValue();
  userData = temporaryFolder();
  shell = new ShellDouble();
  log = new LocalDiagnostics(userData, "production · —");
  observeApplication(shell, log);
});
afterEach(async () => {
  vi.restoreAllMocks();
  // A waiting line would create the folder again.
  await log.flush();
});

async function written(): Promise<readonly object[]> {
  const records = await recordsOf(log);
  const folder = path.join(userData, "diagnostics-v1");
  // Searches the raw files instead of the parsed records, so that the phrase is also found in
  // members a test doesn't compare.
  for (const name of await readdir(folder)) {
    expect(await readFile(path.join(folder, name), "utf8")).not.toContain(SECRET);
  }
  return records;
}

async function openPage(kind: "controller" | "projection") {
  const options = { title: "", backgroundColor: "#000000", hasFrame: true, hasShadow: true };
  shell.windows.open({
    ...options,
    isTransparent: false,
    isForAudience: false,
    menuBar: "shown",
    bridgeScript: "",
  });
  const { page } = shell.windows.last;
  // Loading the address lets the observer tell which page it is, and leads to the
  // "renderer_loaded" record.
  await page.load(rendererUrl(kind));
  return page;
}

test("a request is answered as before, and its result is recorded", async () => {
  const reply = { ok: false, code: "not_ready", text: SECRET };
  const failure = new Error(SECRET);
  // Registered after the observation began, as the services do it. The phrase is in the reply, the
  // error and the arguments, and none of them may reach the log.
  shell.channel.handle(ipc.openProjection.name, () => reply);
  shell.channel.handle(ipc.signIn.name, async () => {
    throw failure;
  });
  const page = await openPage("controller");
  // `toBe` requires the same object, so the observer may not copy or wrap the reply. The same goes
  // for the error below.
  expect(await page.invoke(ipc.openProjection.name, SECRET)).toBe(reply);
  await expect(page.invoke(ipc.signIn.name, SECRET)).rejects.toBe(failure);
  // Attempts are counted across all requests: the sign-in is number 2, although it is the first of
  // its kind. As a critical request it is also recorded when it starts.
  expect(await written()).toMatchObject([
    { operation: "renderer_loaded", result: "completed", source: "controller" },
    { operation: ipc.openProjection.name, result: "not_ready", attempt: 1, elapsedMs: expect.any(Number) },
    { operation: ipc.signIn.name, result: "started", attempt: 2 },
    { operation: ipc.signIn.name, result: "thrown", supportCode: "DODAZEZEV_THROWN", attempt: 2 },
  ]);
});

test("an error of the log changes no reply", async () => {
  // Stands for any fault while a result is being recorded. The page must get its reply regardless.
  vi.spyOn(log, "observeResult").mockImplementation(() => {
    throw new Error("The log is broken.");
  });
  shell.channel.handle(ipc.openProjection.name, () => ({ ok: true, code: "ok" }));
  const page = await openPage("controller");
  expect(await page.invoke(ipc.openProjection.name)).toEqual({ ok: true, code: "ok" });
});

test("the end of pages and processes is recorded", async () => {
  const page = await openPage("projection");
  page.hang();
  page.emit("responsive", undefined);
  // Leaves no record, so the only "renderer_gone" below comes from the next line, with its reason
  // shortened to "oom".
  page.die("clean-exit");
  page.die("out-of-memory");
  // A child process has no page, so its type is used as the source.
  shell.application.emit("childProcessGone", { type: "GPU", reason: "killed", exitCode: 9 });
  expect(await written()).toMatchObject([
    { operation: "renderer_loaded", source: "projection" },
    { operation: "window_unresponsive", result: "failed", source: "projection" },
    { operation: "window_responsive", result: "recovered", source: "projection" },
    { operation: "renderer_gone", result: "failed", source: "projection", reason: "oom" },
    { operation: "child_gone", result: "failed", source: "GPU", reason: "killed", exitCode: 9 },
  ]);
});

/**
 * The address of the controller page's own script. A line number is recorded only if the message
 * comes from there.
 */
const ownScript = "lanternquill-app://app/controller/index.js";

test.each<{ name: string; message: Partial<ConsoleMessage>; record: object | null }>([
  {
    name: "an error without a code",
    message: { level: "error", text: SECRET, source: ownScript, line: 12 },
    record: { supportCode: "DODAZEZEV_FAILED", line: 12 },
  },
  {
    name: "an uncaught error",
    message: { level: "error", text: "DODAZEZEV_RENDERER_UNCAUGHT_EXCEPTION line=120 column=7", line: 3 },
    record: { supportCode: "DODAZEZEV_RENDERER_UNCAUGHT_EXCEPTION", line: 120, column: 7 },
  },
  {
    name: "a warning with a code",
    message: { level: "warning", text: `DODAZEZEV_QLAB_NATIVE_MOUNT_TIMEOUT ${SECRET}` },
    record: { supportCode: "DODAZEZEV_QLAB_NATIVE_MOUNT_TIMEOUT" },
  },
  { name: "a warning without a code", message: { level: "warning", text: SECRET }, record: null },
  {
    name: "a code without a failure",
    message: { level: "info", text: "DODAZEZEV_QLAB_NATIVE_MOUNT_TIMEOUT" },
    record: null,
  },
])("$name in the page's console is recorded as $record", async ({ message, record }) => {
  const page = await openPage("controller");
  page.emit("consoleMessage", { level: "error", text: "", source: "other.js", line: 1, ...message });
  // Skips the record of the page being loaded.
  const [, ...records] = await written();
  expect(records).toEqual(
    record ? [{ operation: "renderer_console", result: "failed", source: "controller", ...record }] : [],
  );
});

test("warnings of the main process are recorded with their area and code, and still printed", async () => {
  const failure = Object.assign(new Error(SECRET), { code: "ENOENT" });
  // The code combines the area, the step and the code of the error: "metadata_read" and ENOENT
  // become DODAZEZEV_CACHE_METADATA_READ_ENOENT. The error itself is thrown on unchanged.
  expect(() => warnAndRethrow("metadata_read")(failure)).toThrow(failure);
  console.error(`[dodazezev-show] ${SECRET}`);
  console.warn("[dodazezev-browser] DODAZEZEV_DIAGNOSTICS_OPEN_FAILED", SECRET);
  console.info("[dodazezev-control] DODAZEZEV_CONTROL_STREAM_ROTATED");
  // The same information is recorded for the control area but not for this one.
  console.info("[dodazezev-show] DODAZEZEV_CONTROL_STREAM_ROTATED");
  console.warn(`[dodazezev-update] ${SECRET}`);
  console.error(failure);
  // The comparison includes the number of records, so the last three calls must have left none:
  // information from the show area, a warning from the update area and an error without an area.
  expect(await written()).toMatchObject([
    { operation: "console:cache", result: "failed", supportCode: "DODAZEZEV_CACHE_METADATA_READ_ENOENT" },
    { operation: "console:show", result: "failed", supportCode: "DODAZEZEV_FAILED" },
    { operation: "console:browser", supportCode: "DODAZEZEV_DIAGNOSTICS_OPEN_FAILED" },
    { operation: "console:control", result: "changed", supportCode: "DODAZEZEV_CONTROL_STREAM_ROTATED" },
  ]);
});
