// @vitest-environment happy-dom
import { beforeEach, expect, test } from "vitest";
import type { DodazezevActionResult } from "../../common/contract/action-result";
import type { DodazezevSnapshot } from "../../common/contract/controller-snapshot";
import { type ActionRunners, createActionRunners } from "./action-runners";
import { loadPageMarkup, textOf } from "./controller-page.test-data";
import type { CloudOperation } from "./page/cloud-account";
import { FailureLines } from "./page/failure-lines";
import type { Surface } from "./page/surfaces";
import { preparedShow } from "./prepared-show.test-data";

beforeEach(loadPageMarkup);

function runnersOn(
  selectedSurface: Surface,
  { shown = preparedShow(), fresh = shown }: { shown?: DodazezevSnapshot; fresh?: DodazezevSnapshot } = {},
) {
  const unlocks: string[] = [];
  const failures = new FailureLines();
  const page = {
    failures,
    latest: shown as DodazezevSnapshot | null,
    selectedSurface,
    render: (snapshot: DodazezevSnapshot) => {
      page.latest = snapshot;
    },
    requestShowUnlock: (surface: Surface, force: boolean) => unlocks.push(`${surface} ${force}`),
  };
  return { runners: createActionRunners(page, { getSnapshot: async () => fresh }), failures, unlocks };
}

const refused = (code: DodazezevActionResult["code"], diagnosticCode?: string): DodazezevActionResult => ({
  ok: false,
  code,
  ...(diagnosticCode && { diagnosticCode }),
});

test.each<{
  readonly name: string;
  readonly run: keyof ActionRunners;
  readonly operation: string;
  readonly result: DodazezevActionResult | null;
  readonly line: string;
  readonly text: string;
}>([
  {
    name: "a refused jump, with a code from the operation and the result",
    run: "runOutputAction",
    operation: "jump",
    result: refused("not_ready"),
    line: "action-error",
    text: "Not ready · DODAZEZEV_JUMP_NOT_READY",
  },
  {
    name: "a step while QLab runs the show, without a code",
    run: "runOutputAction",
    operation: "next",
    result: refused("control_unavailable", "DODAZEZEV_QLAB_FOLLOWING"),
    line: "action-error",
    text: "QLab is running the show. Switch to manual to cue from here.",
  },
  {
    name: "a live action that never reached the main process, on the console",
    run: "runLiveAction",
    operation: "start_intermission",
    result: null,
    line: "live-control-error",
    text: "The output action could not be completed. · DODAZEZEV_START_INTERMISSION_IPC_FAILED",
  },
  {
    name: "a phone request that never reached the main process",
    run: "runPhoneAction",
    operation: "resync",
    result: null,
    line: "phone-error",
    text: "The output action could not be completed. · DODAZEZEV_PHONE_RESYNC_IPC_FAILED",
  },
  {
    name: "a cloud request, with the code on a separate line",
    run: "runCloudAction",
    operation: "workspace",
    result: refused("invalid_request"),
    line: "cloud-action-error",
    text: "The output action could not be completed.\nDODAZEZEV_WORKSPACE_INVALID_REQUEST",
  },
  {
    name: "nothing if the operator has cancelled",
    run: "runCloudAction",
    operation: "login",
    result: refused("cancelled"),
    line: "cloud-action-error",
    text: "",
  },
])("shows $name", async ({ run, operation, result, line, text }) => {
  const { runners } = runnersOn("console");
  const succeeded = await runners[run](async () => {
    if (!result) throw new Error("The request was lost.");
    return result;
  }, operation as CloudOperation);
  expect(succeeded).toBe(false);
  expect(textOf(line)).toBe(text);
});

test.each([
  { name: "they follow again", change: { phoneControl: { status: "connected", resyncStatus: "none" } } },
  { name: "the show has ended", change: { phoneControl: { status: "disconnected" } } },
] as const)("clears the message that the phones are offline when $name", async ({ change }) => {
  const { runners, failures } = runnersOn("console");
  await runners.runLiveAction(async () => refused("control_unavailable"), "start_intermission");
  await runners.runPhoneAction(async () => refused("control_unavailable"), "resync");
  const lines = () => [textOf("live-control-error"), textOf("phone-error")];
  const behind = preparedShow({ phoneControl: { status: "connected", resyncStatus: "needed" } });
  failures.clearOutdated(behind, behind);
  expect(lines()).toEqual(Array(2).fill(expect.stringContaining("Offline — local projection continues")));
  failures.clearOutdated(behind, preparedShow(change));
  expect(lines()).toEqual(["", ""]);
});

test("clears the message that the controls are paused when they work again", async () => {
  const { runners, failures } = runnersOn("console");
  await runners.runLiveAction(async () => refused("not_ready"), "end_show");
  const paused = preparedShow({ phase: "live", localStatus: "blocked" });
  failures.clearOutdated(paused, paused);
  expect(textOf("live-control-error")).toContain("Not ready");
  failures.clearOutdated(paused, preparedShow({ phase: "live" }));
  expect(textOf("live-control-error")).toBe("");
});

test("an account that was signed out elsewhere has to sign in again", async () => {
  const { runners } = runnersOn("console", { shown: preparedShow({ cloudStatus: "expired" }) });
  await runners.runCloudAction(async () => refused("cloud_not_connected"), "list");
  expect(textOf("cloud-action-error")).toBe(
    "Session expired. Sign in to Orrivane Cue.\nDODAZEZEV_LIST_CLOUD_NOT_CONNECTED",
  );
});

test("an unconfirmed End Show keeps the page's own warning, and shows its code there", async () => {
  const fresh = preparedShow({ cloudEnd: { unconfirmed: true } });
  const { runners } = runnersOn("console", { shown: preparedShow({ phase: "live" }), fresh });
  await runners.runLiveAction(async () => refused("control_unavailable"), "end_show");
  expect(textOf("live-control-error")).toBe("");
  expect(document.getElementById("cloud-end-warning")?.dataset.diagnosticCode).toBe(
    "DODAZEZEV_END_SHOW_CONTROL_UNAVAILABLE",
  );
});

test("a phone request that needs the password opens the password dialog", async () => {
  const { runners, unlocks } = runnersOn("console");
  await runners.runPhoneAction(async () => refused("doz_unlock_failed"));
  expect(unlocks).toEqual(["console true"]);
  expect(textOf("phone-error")).toBe("");
});
