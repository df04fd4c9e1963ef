// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from "vitest";
import type { DodazezevActionResult } from "../../common/contract/action-result";
import type { ProjectionBridge } from "../../common/contract/projection-bridge";
import { DrawnSnapshot } from "./drawn-snapshot";
import { FailureLine } from "./failure-line";
import { WindowRequests } from "./window-requests";

const done: DodazezevActionResult = { ok: true, code: "ok" };
const bridge = {
  applyQuickAction: vi.fn<ProjectionBridge["applyQuickAction"]>(),
  toggleFullscreen: vi.fn<ProjectionBridge["toggleFullscreen"]>(),
  closeWindow: vi.fn<ProjectionBridge["closeWindow"]>(),
};
let requests: WindowRequests;
const status = () => document.getElementById("window-action-status")?.textContent;

beforeEach(() => {
  document.body.innerHTML = '<div id="window-action-status" hidden></div>';
  const failures = new FailureLine(new DrawnSnapshot());
  requests = new WindowRequests(bridge as Partial<ProjectionBridge> as ProjectionBridge, failures);
});

test("sends a quick action only after the last one has been answered or has failed", async () => {
  let failFirst = (_: Error) => {};
  const first = new Promise<DodazezevActionResult>((_, reject) => {
    failFirst = reject;
  });
  bridge.applyQuickAction.mockReturnValueOnce(first).mockResolvedValueOnce(done);
  requests.queueQuickAction({ type: "auto_font_size" });
  requests.queueQuickAction({ type: "reset_offsets" });
  await vi.waitFor(() => expect(bridge.applyQuickAction).toHaveBeenCalledOnce());
  failFirst(new Error("The main process is gone."));
  await vi.waitFor(() => expect(bridge.applyQuickAction).toHaveBeenCalledTimes(2));
  expect(bridge.applyQuickAction).toHaveBeenLastCalledWith({ type: "reset_offsets" });
  await vi.waitFor(() => expect(status()).toBe(""));
});

test.each<[string, () => Promise<DodazezevActionResult>]>([
  ["DODAZEZEV_PROJECTION_CLOSE_IPC_FAILED", () => Promise.reject(new Error("The main process is gone."))],
  ["DODAZEZEV_PROJECTION_CLOSE_NOT_READY", async () => ({ ok: false, code: "not_ready" })],
  [
    "DODAZEZEV_PROJECTION_CLOSE_FAILED",
    async () => ({
      ok: false,
      code: "internal_error",
      diagnosticCode: "DODAZEZEV_PROJECTION_CLOSE_FAILED",
    }),
  ],
])("shows the support code %s", async (code, answer) => {
  bridge.closeWindow.mockImplementationOnce(answer);
  expect(await requests.closeWindow()).toBe(false);
  expect(status()).toBe(`The output action could not be completed. · ${code}`);
});
