import { expect, test } from "vitest";
import { actionResult } from "../../common/contract/action-result";
import { DODAZEZEV_IPC } from "../../common/contract/requests/controller-requests";
import type { RequestHandler, RequestSender } from "../../shell/contract";
import { createWindowAnswers } from "./answer";
import { registerUnlockIpc } from "./unlock-requests";

const CONTROLLER: RequestSender = { pageId: 1, frameUrl: "" };
const STRANGER: RequestSender = { pageId: 2, frameUrl: "" };

test.each([
  { name: "the operator's password", sender: CONTROLLER, request: { password: "elsinore" }, code: "ok" },
  { name: "no password", sender: CONTROLLER, request: { password: "" }, code: "invalid_request" },
  {
    name: "a password that is too long",
    sender: CONTROLLER,
    request: { password: "x".repeat(513) },
    code: "invalid_request",
  },
  {
    name: "a password from another page",
    sender: STRANGER,
    request: { password: "elsinore" },
    code: "invalid_request",
  },
])("an unlock with $name is answered $code", async ({ sender, request, code }) => {
  const tried: string[] = [];
  const handlers = new Map<string, RequestHandler>();
  const { answer } = createWindowAnswers(
    { handle: (name, handler) => void handlers.set(name, handler) },
    { isTrustedSender: (asking) => asking === CONTROLLER, getProjectionOutputId: () => null },
  );
  registerUnlockIpc(answer, {
    unlock: async (password) => {
      tried.push(password);
      return actionResult(true, "ok");
    },
    cancel: async () => {},
  });
  expect(await handlers.get(DODAZEZEV_IPC.unlockShow.name)?.(sender, request)).toMatchObject({ code });
  expect(tried).toEqual(code === "ok" ? ["elsinore"] : []);
});
