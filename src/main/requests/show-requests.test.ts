/*
 * Checks the answers to the controller's show requests against a running show that is built afresh
 * before each test. Requests go in through `ask`, or through `invoke` on the page of the last
 * window, which lets a test send from an output. Results are read from the reply, the window state
 * and the messages pushed to a page. The table cases differ in the state that `when` prepares or
 * in the request itself.
 */
import { beforeEach, expect, test, vi } from "vitest";
import {
  importedShow,
  type RunningShow,
  replaceParts,
  runningShow,
} from "../../../tests/builders/running-show";
import { DODAZEZEV_IPC } from "../../common/contract/requests/controller-requests";
import { dispatchOperatorAction } from "../show/actions/dispatcher";
import { registerIpcHandlers } from "./show-requests";

let running: RunningShow;

beforeEach(() => {
  running = runningShow();
  const { answers, shell, show } = running;
  registerIpcHandlers({ answer: answers.answer, application: shell.application, show });
});

/**
 * The request used unless a case brings its own. Cases that spread it replace one field, so the
 * answer can be traced to that field.
 */
const opened = { outputId: "main", displayId: "2" };

test("only the controller page may send these requests", async () => {
  const { shell, windows } = running;
  windows.openNamedProjection("main", "2");
  const { page } = shell.windows.last;
  for (const name of ["applyOperatorAction", "closeProjection", "retryLocalCache", "confirmQuit"] as const) {
    expect(await page.invoke(DODAZEZEV_IPC[name].name, opened)).toEqual({
      ok: false,
      code: "invalid_request",
    });
  }
  // A snapshot has no result with a code, so the refusal arrives as a rejected promise.
  await expect(page.invoke(DODAZEZEV_IPC.getSnapshot.name)).rejects.toThrow(
    "Rejected untrusted snapshot IPC sender.",
  );
  // The output is still open, so the refused `closeProjection` above had no effect.
  expect(windows.getProjectionState().open).toBe(true);
});

test("a cached show is opened by its id", async () => {
  const { show, ask } = running;
  const packageId = "11111111-8a0b-4c39-9d6a-2b9c3a7f1e10";
  replaceParts(show, {
    packageImporter: {
      ...show.packageImporter,
      // Finds a show for this one id and null for others. The spread keeps the importer's other
      // members.
      restoreCached: async (id) => (id === packageId ? importedShow(id) : null),
    },
  });
  expect(await ask("openCachedPackage", { packageId: "hamlet" })).toMatchObject({ code: "invalid_request" });
  // The steps build on each other: the snapshot can carry this id only after the opening
  // succeeded, and the last request needs the show to be open.
  expect(await ask("openCachedPackage", { packageId })).toEqual({ ok: true, code: "ok" });
  expect(await ask("getSnapshot")).toMatchObject({ package: { packageId }, cacheRestoreStatus: "idle" });
  // A show is open, so the request has to contain the id of another one.
  expect(await ask("retryLocalCache")).toEqual({ ok: false, code: "invalid_request" });
});

test.each<{
  name: string;
  when?: (running: RunningShow) => void;
  request?: object;
  code: string;
}>([
  { name: "opens on a free display", code: "ok" },
  {
    name: "is open there already",
    // The window already stands where the request wants it, which counts as success and not as a
    // conflict.
    when: ({ windows }) => windows.openNamedProjection("main", "2"),
    code: "ok",
  },
  {
    name: "is open on another display",
    // Output "main" is on display 1 and the request names display 2. The open window is not moved;
    // the request is refused. In the next case it is display 2 that is taken, by "screen-b".
    when: ({ windows }) => windows.openNamedProjection("main", "1"),
    code: "display_in_use",
  },
  {
    name: "is requested on another output's display",
    when: ({ windows }) => windows.openNamedProjection("screen-b", "2"),
    code: "display_in_use",
  },
  { name: "is not used by the show", request: { ...opened, outputId: "screen-b" }, code: "invalid_request" },
  { name: "has lost its display", request: { ...opened, displayId: "77" }, code: "display_missing" },
  {
    name: "belongs to a locked show",
    when: ({ access }) => {
      access.status = "locked";
    },
    code: "doz_unlock_failed",
  },
  {
    name: "belongs to an expired show",
    when: ({ show }) => {
      replaceParts(show, {
        packageAdmission: { activate: vi.fn(), isValid: () => false, trustServiceTime: vi.fn() },
      });
    },
    code: "not_ready",
  },
  {
    name: "is requested while the program quits",
    when: ({ show }) => {
      // This refusal comes from the `hold` of `openProjection`, before any opening is tried.
      show.quitDraining = true;
    },
    code: "invalid_request",
  },
])("an output that $name: $code", async ({ when, request = opened, code }) => {
  // The handlers are registered by now. The change still takes effect because they read the show
  // at each request instead of copying it at registration.
  when?.(running);
  // The expected `ok` follows from the code: "display_missing" expects false, and "ok" alone
  // expects true.
  expect(await running.ask("openProjection", request)).toEqual({ ok: code === "ok", code });
});

test("after a failed opening, the reports of the other outputs still count", async () => {
  const { show, shell, windows, ask } = running;
  windows.openNamedProjection("screen-b", "1");
  const { page } = shell.windows.last;
  // Opening "main" on display 77 fails while "screen-b" stays open on display 1.
  await ask("openProjection", { ...opened, displayId: "77" });
  // The last message to "screen-b" has to carry the current revision. If the failed opening raised
  // the number without telling this page, the page would be left with an outdated one.
  expect(page.pushes.at(-1)).toMatchObject({ payload: { revision: show.projectionRenderRevision } });
});

test("a new output is black before the show, and shows the cue at once during it", async () => {
  const { show, shell, ask } = running;
  const shows = (mode: string) => ({
    payload: expect.objectContaining({ model: expect.objectContaining({ mode }) }),
  });
  // Reactivating does not make the show live, so the output opened next still has to start black.
  await dispatchOperatorAction(show, { type: "reactivate" });
  await ask("openProjection", opened);
  expect(shell.windows.last.page.pushes.at(-1)).toMatchObject(shows("blackout"));
  // Without closing, the second opening would find the window already there and would not test a
  // new output.
  await ask("closeProjection", { outputId: "main" });

  await dispatchOperatorAction(show, { type: "go_live" });
  await ask("openProjection", opened);
  expect(shell.windows.last.page.pushes.at(-1)).toMatchObject(shows("cue"));
  expect(await ask("closeProjection", { outputId: "main" })).toMatchObject({ ok: true });
});

// In the second case the request has no query either, yet the missing show is the expected reason,
// so that check has to come before the one on the request.
test.each([
  { name: "from another window", isFromOutput: true, request: { query: "there" }, reason: "SENDER_REJECTED" },
  { name: "without an open show", hasNoShow: true, request: null, reason: "NO_ACTIVE_PACKAGE" },
  {
    name: "for one page of its results",
    request: { query: "there", window: { offset: 0, limit: 10 } },
    reason: "INVALID_REQUEST",
  },
])("a search $name is refused", async ({ isFromOutput, hasNoShow, request, reason }) => {
  const { shell, show, windows } = running;
  // Makes the output the last window, so the search below is sent from its page instead of the
  // controller's.
  if (isFromOutput) windows.openNamedProjection("main", "2");
  if (hasNoShow) show.activePackage = null;
  // The code only tells whether a show was open; the exact reason is in the diagnostic code, for
  // example DODAZEZEV_CUE_LOOKUP_SENDER_REJECTED.
  expect(await shell.windows.last.page.invoke(DODAZEZEV_IPC.searchCues.name, request)).toEqual({
    ok: false,
    code: hasNoShow ? "not_ready" : "invalid_request",
    diagnosticCode: `DODAZEZEV_CUE_LOOKUP_${reason}`,
  });
});
