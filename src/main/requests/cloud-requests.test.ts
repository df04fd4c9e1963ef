/*
 * Checks the requests about the cloud account, its shows, subtitle corrections and web pages, and
 * above all which state of the show refuses which request. `start` registers the real handlers
 * with faked services that succeed by default. A test then changes the show or makes one service
 * fail, sends requests through `running.ask`, and compares the reply code with the calls that
 * reached the services.
 */
import { expect, test, vi } from "vitest";
import { type RunningShow, runningShow, setLive } from "../../../tests/builders/running-show";
import { cloudPackage, uuid } from "../../../tests/builders/snapshots";
import { actionResult } from "../../common/contract/action-result";
import type { CloudAccount } from "../show/services/cloud-account";
import { idleCloudPackageLibrary } from "../show/services/cloud-package-library";
import { registerCloudOperatorIpc } from "./cloud-requests";

const WEB = "https://captions.example";

function start(accountStatus: ReturnType<CloudAccount["snapshot"]>["status"] = "signed_out") {
  const running = runningShow();
  running.show.cloudIntegrationAvailable = true;
  const ok = actionResult(true, "ok");
  const auth = {
    snapshot: () => ({ status: accountStatus, persistence: "none" as const }),
    signIn: vi.fn(async () => ok),
    cancelSignIn: vi.fn(() => ok),
    signOut: vi.fn(async () => ok),
  };
  const packages = {
    // Two shows for the page requests to find. Only the second is given a script id here, and the
    // editor's address needs one.
    snapshot: () => ({
      ...idleCloudPackageLibrary.snapshot(),
      packages: [cloudPackage(1), { ...cloudPackage(2), scriptId: uuid(7) }],
    }),
    refresh: vi.fn(async () => ok),
    download: vi.fn(async () => ok),
    cancelDownload: vi.fn(() => true),
    activatePending: vi.fn(async () => ok),
    beginSignIn: vi.fn(async () => undefined),
    endSignIn: vi.fn(async () => undefined),
    clear: vi.fn(async () => undefined),
  };
  const subtitles = { apply: vi.fn(async () => true) };
  const openExternal = vi.fn(async (_url: string) => undefined);
  const { answer } = running.answers;
  registerCloudOperatorIpc({
    answer,
    show: running.show,
    auth,
    packages,
    subtitles,
    webBaseUrl: WEB,
    openExternal,
  });
  return { running, auth, packages, subtitles, openExternal };
}

test.each<{ name: string; when: (running: RunningShow) => unknown; code: string; cancelCode?: string }>([
  { name: "before a show", when: () => undefined, code: "ok" },
  {
    name: "in a run without the cloud",
    when: ({ show }) => {
      show.cloudIntegrationAvailable = false;
    },
    code: "invalid_request",
    cancelCode: "invalid_request",
  },
  {
    name: "while an output is open",
    when: ({ windows }) => windows.openNamedProjection("main", "2"),
    code: "live_locked",
  },
  {
    name: "while a show is being unlocked",
    when: ({ access }) => {
      access.isUnlocking = true;
    },
    code: "not_ready",
  },
])("changing the account $name: $code", async ({ when, code, cancelCode = "ok" }) => {
  const { running, auth } = start();
  when(running);
  expect(await running.ask("signIn")).toMatchObject({ code });
  expect(await running.ask("signOut")).toMatchObject({ code });
  // Proves that a refused request never reached the account, which the reply code alone would
  // leave open.
  expect(auth.signIn).toHaveBeenCalledTimes(code === "ok" ? 1 : 0);
  expect(auth.signOut).toHaveBeenCalledTimes(code === "ok" ? 1 : 0);
  // A sign-in can be cancelled even then.
  expect(await running.ask("cancelSignIn")).toMatchObject({ code: cancelCode });
});

test("a sign-out succeeds even if the phones can't be disconnected, and its own failure has a code", async () => {
  const warn = vi.spyOn(console, "warn").mockImplementation(() => undefined);
  const { running, auth } = start();
  // Fails the step before the sign-out, which must go on regardless. Only the sign-out's own
  // rejection further down may change the reply.
  running.access.disconnectCloud = () => Promise.reject(new Error("private text"));
  expect(await running.ask("signOut")).toEqual({ ok: true, code: "ok" });
  auth.signOut.mockRejectedValue(new Error("private text"));
  expect(await running.ask("signOut")).toMatchObject({
    code: "internal_error",
    diagnosticCode: "DODAZEZEV_LOGOUT_UNEXPECTED_FAILURE",
  });
  expect(warn.mock.calls.join()).not.toContain("private text");
  warn.mockRestore();
});

test("a dead connection delays a sign-out by at most a second", async () => {
  // The clock must be faked before the request is sent, or its time limit would run on the real
  // one.
  vi.useFakeTimers();
  const { running, auth } = start();
  // Never settles, so only the time limit can let the sign-out continue.
  running.access.disconnectCloud = () => new Promise(() => undefined);
  // Not awaited, because the request can't finish until the clock is moved on below.
  void running.ask("signOut");
  // The async variant also lets pending promises continue, which the sign-out needs after the
  // timer has fired.
  await vi.advanceTimersByTimeAsync(1000);
  // Restored before the assertion, so that a failure there doesn't leave the fake clock to later
  // tests.
  vi.useRealTimers();
  expect(auth.signOut).toHaveBeenCalledOnce();
});

test("after a failed sign-in, the list of the earlier account is fetched again", async () => {
  const { running, auth, packages } = start("connected");
  // Even a failed preparation may not stop the sign-in: `auth.signIn` is still called afterwards,
  // and its own code is the reply.
  packages.beginSignIn.mockRejectedValueOnce(new Error("private text"));
  const warn = vi.spyOn(console, "warn").mockImplementation(() => undefined);
  auth.signIn.mockResolvedValue(actionResult(false, "auth_timed_out"));
  expect(await running.ask("signIn")).toMatchObject({ code: "auth_timed_out" });
  expect(packages.beginSignIn).toHaveBeenCalledBefore(auth.signIn);
  expect(packages.endSignIn).toHaveBeenCalledAfter(auth.signIn);
  // The earlier account is still connected after the timeout, so its list is fetched once more
  // instead of being emptied.
  expect(packages.clear).not.toHaveBeenCalled();
  expect(packages.refresh).toHaveBeenCalledOnce();
  warn.mockRestore();
});

test("requests for the account's shows are refused while a show is being opened", async () => {
  const { running, packages } = start();
  running.show.packageActivationRunning = true;
  const job = { jobId: uuid(201) };
  expect(await running.ask("refreshCloudPackages")).toMatchObject({ code: "invalid_request" });
  expect(await running.ask("downloadCloudPackage", job)).toMatchObject({ code: "invalid_request" });
  expect(await running.ask("cancelCloudDownload")).toMatchObject({ code: "not_ready" });
  running.show.packageActivationRunning = false;
  running.access.isUnlocking = true;
  // The argument is invalid on purpose. "not_ready" instead of "invalid_request" shows that the
  // unlocking is checked before the record.
  expect(await running.ask("downloadCloudPackage", "no job")).toMatchObject({ code: "not_ready" });
  running.access.isUnlocking = false;
  expect(await running.ask("downloadCloudPackage", job)).toMatchObject({ code: "ok" });
  // Three downloads were requested, but only the last, sent with both flags cleared, may reach the
  // library.
  expect(packages.download).toHaveBeenCalledOnce();
});

test("a correction that needs approval is applied by its own id", async () => {
  const { running, packages, subtitles } = start();
  const approval = { jobId: uuid(201), pendingId: uuid(7) };
  // The reply follows the result of `subtitles.apply`: true gives "ok", false gives "not_ready".
  expect(await running.ask("activatePendingCloudPackage", approval)).toMatchObject({ code: "ok" });
  subtitles.apply.mockResolvedValue(false);
  expect(await running.ask("activatePendingCloudPackage", approval)).toMatchObject({ code: "not_ready" });
  expect(subtitles.apply).toHaveBeenCalledWith(uuid(201), uuid(7));
  // A request with a `pendingId` must go to the subtitles alone and not also open a waiting show.
  expect(packages.activatePending).not.toHaveBeenCalled();
});

// `code` is "ok" unless a row says otherwise, and `liveCode` repeats `code`. Job 202 leads to
// project 102 and script 7, so its editor page opens before the show is live and gives
// "live_locked" afterwards. The dashboard and deployment rows have no `liveCode`, so their replies
// stay the same during a show.
test.each([
  { page: { destination: "dashboard" }, opened: "/dashboard" },
  {
    page: { destination: "deployment", projectId: uuid(101) },
    opened: `/dashboard/deployment?projectId=${uuid(101)}`,
  },
  { page: { destination: "deployment", projectId: uuid(999) }, code: "cloud_package_missing" },
  {
    page: { destination: "editor", jobId: uuid(202) },
    opened: `/editor?project=${uuid(102)}&script=${uuid(7)}`,
    liveCode: "live_locked",
  },
  {
    page: { destination: "editor", jobId: uuid(201) },
    code: "cloud_package_missing",
    liveCode: "live_locked",
  },
  { page: { destination: "editor", jobId: uuid(202), projectId: uuid(102) }, code: "invalid_request" },
])("the page $page opens $opened", async ({ page, opened, code = "ok", liveCode = code }) => {
  const { running, openExternal } = start();
  expect(await running.ask("openCloudWorkspace", page)).toMatchObject({ code });
  // Flattening the calls gives one address or an empty list, so this also proves that a refused
  // page opened nothing.
  expect(openExternal.mock.calls.flat()).toEqual(opened ? [`${WEB}${opened}`] : []);
  setLive(running.show, true);
  expect(await running.ask("openCloudWorkspace", page)).toMatchObject({ code: liveCode });
});
