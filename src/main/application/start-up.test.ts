/*
 * Runs the whole start of the program against a double of the shell and checks what the user would
 * notice: windows, dialogs, the log and the exit status. Each test spoils or replaces one thing
 * first, then calls `startApplication`, then reads what the double recorded. The shell and the
 * list of logged errors are made anew before every test, and the user data folder is a temporary
 * one.
 */
import { writeFileSync } from "node:fs";
import path from "node:path";
import { setImmediate } from "node:timers/promises";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { QLAB_ARGUMENTS } from "../../../tests/builders/qlab-arguments";
import { temporaryFolder } from "../../../tests/builders/temporary-folder";
import { ShellDouble } from "../../../tests/shell-double/shell-double";
import nativeLegalCopy from "../../../tools/native-legal-copy.json";
import { DODAZEZEV_IPC } from "../../common/contract/requests/controller-requests";
import { QLAB_IPC } from "../../common/qlab/qlab-requests";
import { nativeUiCopy } from "../../common/texts/native-copy";
import { WINDOW_REQUESTS } from "../diagnostics/recordable-words";
import { EncryptedPackageStore } from "../packages/cache/encrypted-package-store";
import { VerificationThreads } from "../packages/verification/verification-threads";
import { startApplication } from "./start-up";

let shell: ShellDouble;
let errors: string[];

/**
 * The legal texts are a global that a test can replace, which is how one case below makes the
 * start fail.
 */
const buildWithLegalTexts = (texts: object) => vi.stubGlobal("__LNQ_DODAZEZEV_NATIVE_LEGAL_COPY__", texts);

beforeEach(() => {
  errors = [];
  // Collects the lines instead of printing them, so that a test can compare the whole log.
  vi.spyOn(console, "error").mockImplementation((line) => errors.push(line));
  buildWithLegalTexts(nativeLegalCopy);
  shell = new ShellDouble();
  shell.application.userDataFolder = temporaryFolder();
});

afterEach(() => {
  vi.restoreAllMocks();
  // Restoring mocks does not undo stubbed variables and globals, so each kind has its own call.
  vi.unstubAllEnvs();
  vi.unstubAllGlobals();
});

/**
 * The exact comparisons of log and dialog below would fail if this text reached either of them.
 */
const fail = () => {
  throw new Error("private text");
};

// The locale shows when the saved choice takes effect. The choice is German in every case, but
// failures up to SESSION_SETUP are still reported in English, and those from CACHE_RESTORE on in
// German.
test.each([
  {
    stage: "SHELL_READY",
    // `startApplication` swallows this rejection. `openProgram` waits for the same promise and
    // reports it.
    spoil: () => vi.spyOn(shell.application, "whenReady").mockRejectedValue(new Error("private text")),
    locale: "en",
  },
  {
    stage: "SHELL_READY",
    // Throws before `openProgram` is loaded, so the `catch` in `startApplication` reports it, with
    // the same code as the case above.
    spoil: () => vi.spyOn(VerificationThreads.prototype, "prepare").mockImplementation(fail),
    locale: "en",
  },
  {
    stage: "SESSION_SETUP",
    spoil: () => vi.stubEnv("LANTERNQUILL_DODAZEZEV_DEV_SHOW_PACKAGE_TRUST", "{"),
    locale: "en",
  },
  {
    stage: "CACHE_RESTORE",
    spoil: () => buildWithLegalTexts({}),
    locale: "de",
  },
  {
    stage: "CLOUD_SETUP",
    spoil: () => vi.stubEnv("NEXT_PUBLIC_API_URL", "https://api.elsewhere.test"),
    locale: "de",
  },
  {
    stage: "CONTROLLER_WINDOW",
    spoil: () => vi.spyOn(shell.windows, "open").mockImplementation(fail),
    locale: "de",
  },
])(
  "a start that fails in $stage reports it in the language $locale and ends with status 1",
  async (start) => {
    const choice = path.join(shell.application.userDataFolder, "locale-preference-v1.json");
    // Has to be written before the start, which reads it.
    writeFileSync(choice, JSON.stringify({ schemaVersion: 1, locale: "de" }));
    start.spoil();
    await startApplication(shell);

    const code = `DODAZEZEV_STARTUP_${start.stage}_FAILED`;
    expect(shell.application.exitStatus).toBe(1);
    // Exactly one line, so a failure must not be logged twice, nor with its cause.
    expect(errors).toEqual([`[dodazezev-startup] ${code}`]);
    const text = nativeUiCopy(start.locale).startupFailed.replace("{code}", code);
    expect(shell.dialogs.shownErrors).toEqual([{ title: "Orrivane Cue Vezevod", text }]);
    // Holds for CONTROLLER_WINDOW too, because there `open` itself throws.
    expect(shell.windows.opened).toHaveLength(0);
  },
);

test.each([
  { code: "ENOSPC", explanation: "The disk is full." },
  { code: "EROFS", explanation: "The disk is read-only" },
])(
  "a start that fails with $code explains in plain words what is wrong with which folder",
  async (failure) => {
    // The code is what selects the explanation. The message stays the same in both cases.
    const error = Object.assign(new Error("private text"), { code: failure.code });
    vi.spyOn(shell.application, "whenReady").mockRejectedValue(error);
    await startApplication(shell);
    // The defaults turn a missing dialog into an empty text, so the test then fails at a readable
    // comparison and not while destructuring.
    const [{ text = "" } = {}] = shell.dialogs.shownErrors;
    for (const part of [
      failure.explanation,
      shell.application.userDataFolder,
      "DODAZEZEV_STARTUP_SHELL_READY",
    ]) {
      expect(text).toContain(part);
    }
  },
);

test("a second start leaves the running program alone and ends with status 0", async () => {
  shell.application.isOnlyInstance = false;
  await startApplication(shell);
  expect(shell.application.exitStatus).toBe(0);
  expect(shell.windows.opened).toHaveLength(0);
});

test.each([
  { answer: "Restart", isReplaced: true },
  { answer: "Wait", isReplaced: false },
])("a hanging program is replaced after the question only if the answer is $answer", async (question) => {
  Object.assign(shell.application, { isOnlyInstance: false, isOtherHanging: true });
  // The double answers with the position of a button: 0 for "Restart" and 1 for "Wait". Only 0
  // makes `askToReplaceHanging` return true.
  shell.dialogs.buttons.push(["Restart", "Wait"].indexOf(question.answer));
  await startApplication(shell);
  expect(shell.dialogs.shownMessages).toMatchObject([{ buttons: ["Restart", "Wait"] }]);
  expect(shell.windows.opened.length > 0).toBe(question.isReplaced);
});

test("every group of requests has its handlers", async () => {
  const handle = vi.spyOn(shell.channel, "handle");
  await startApplication(shell);
  const handled = handle.mock.calls.map(([name]) => name);
  // Sorted, because the order of registration doesn't matter. A missing, unknown or doubly
  // registered name makes the lists differ.
  expect(handled.sort()).toEqual(WINDOW_REQUESTS.map(({ name }) => name).sort());
});

test("the first request of the controller's page is answered", async () => {
  await startApplication(shell);
  const snapshot = await shell.windows.last.page.invoke(DODAZEZEV_IPC.getSnapshot.name);
  expect(snapshot).toMatchObject({ phase: "no_package", cacheRestoreStatus: "idle" });
  expect(shell.application.exitStatus).toBeNull();
});

test("the console's page loads while the last show is being opened, and only appears with it", async () => {
  // Only a placeholder. The promise below runs its function at once, which puts the real `resolve`
  // here.
  let findShows = (_: readonly []) => {};
  const isFinding = new Promise<readonly []>((resolve) => {
    findShows = resolve;
  });
  // Set on the prototype, because the start creates its own store. The list stays pending until
  // the test calls `findShows`.
  vi.spyOn(EncryptedPackageStore.prototype, "listCached").mockReturnValue(isFinding);
  // Not awaited yet, because the next checks need a start that is still in progress.
  const started = startApplication(shell);
  await expect.poll(() => shell.windows.opened).toHaveLength(1);
  const controller = shell.windows.last;
  controller.paint();
  // Asked while the list is pending, and awaited only after it has arrived.
  const snapshot = controller.page.invoke(DODAZEZEV_IPC.getSnapshot.name);
  shell.application.emit("secondLaunch", undefined);
  // Gives the handlers of the paint and the second launch a turn of the event loop. Without it,
  // the next check could pass merely because they had not run yet.
  await setImmediate();
  expect(controller.isShown).toBe(false);

  findShows([]);
  expect(await snapshot).toMatchObject({ cacheRestoreStatus: "idle" });
  await started;
  await expect.poll(() => controller.isShown).toBe(true);
});

test("on Windows, which has neither QLab nor numeric user ids, every request about QLab is answered", async () => {
  const { userDataFolder } = shell.application;
  shell = new ShellDouble({ platform: "win32" });
  // The new double replaces the one from `beforeEach`, so it needs the temporary folder again.
  shell.application.userDataFolder = userDataFolder;
  vi.spyOn(process, "getuid").mockReturnValue(undefined as never);
  await startApplication(shell);
  for (const [name, { name: channel, reply }] of Object.entries(QLAB_IPC)) {
    const argument = QLAB_ARGUMENTS[name as keyof typeof QLAB_IPC];
    const answer = await shell.windows.last.page.invoke(channel, argument);
    // The name is the message of a failed check, which otherwise wouldn't tell which request of
    // the loop it was.
    expect(reply.safeParse(answer).error, name).toBeUndefined();
  }
});
