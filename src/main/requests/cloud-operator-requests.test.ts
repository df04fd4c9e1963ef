/*
 * Checks when the operator may change the cloud account and what the reply is when that fails.
 * `start` registers the real handlers on a built show with a faked account whose calls succeed.
 * The tests then send requests through `running.ask`, so a refusal that comes before a handler is
 * covered too.
 */
import { expect, test, vi } from "vitest";
import { type RunningShow, runningShow } from "../../../tests/builders/running-show";
import { actionResult } from "../../common/contract/action-result";
import { registerCloudOperatorIpc } from "./cloud-operator-requests";

function start() {
  const running = runningShow();
  running.show.cloudIntegrationAvailable = true;
  const ok = actionResult(true, "ok");
  const auth = {
    signIn: vi.fn(async () => ok),
    cancelSignIn: vi.fn(() => ok),
    signOut: vi.fn(async () => ok),
  };
  registerCloudOperatorIpc({ answer: running.answers.answer, show: running.show, auth });
  return { running, auth };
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
    name: "while the audience looks on",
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
])("another account $name: $code", async ({ when, code, cancelCode = "ok" }) => {
  const { running, auth } = start();
  when(running);
  expect(await running.ask("signIn")).toMatchObject({ code });
  expect(await running.ask("signOut")).toMatchObject({ code });
  // A refusal must come before the account is touched. The reply alone wouldn't show that, so the
  // calls are counted: one for "ok", none for another code.
  expect(auth.signIn).toHaveBeenCalledTimes(code === "ok" ? 1 : 0);
  expect(auth.signOut).toHaveBeenCalledTimes(code === "ok" ? 1 : 0);
  // The way back is open even then.
  expect(await running.ask("cancelSignIn")).toMatchObject({ code: cancelCode });
});

test("an account is left even when the phones cannot be, and a fault has a code", async () => {
  const warn = vi.spyOn(console, "warn").mockImplementation(() => undefined);
  const { running, auth } = start();
  // This rejection hits only the step before the sign-out, so the reply stays "ok". The later one
  // hits the sign-out itself and becomes a code.
  running.access.disconnectCloud = () => Promise.reject(new Error("private text"));
  expect(await running.ask("signOut")).toEqual({ ok: true, code: "ok" });
  auth.signOut.mockRejectedValue(new Error("private text"));
  expect(await running.ask("signOut")).toMatchObject({
    code: "internal_error",
    diagnosticCode: "DODAZEZEV_LOGOUT_UNEXPECTED_FAILURE",
  });
  // Joins the arguments of the warnings from both faults, because an error's own text may not
  // reach the log.
  expect(warn.mock.calls.join()).not.toContain("private text");
  warn.mockRestore();
});
