/*
 * Counts how often the uploader reads the log under fake timers, to check when it runs and where
 * it stays idle. `start` stubs the build profile, imports the module and starts an uploader with
 * an empty store, so that nothing is ever sent.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import deployment from "../../../deployment.json";
import { emptyShow } from "../../../tests/builders/running-show";
import { ShellDouble } from "../../../tests/shell-double/shell-double";
import type { ProcessFacts } from "../../shell/contract";
import { raiseRenderRevision } from "../show/show-change";

beforeEach(() => {
  // The rest after a cue is measured with `performance.now()`, so this clock has to advance
  // together with the timers.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "performance"] });
  // Each test imports the module afresh. Otherwise a profile read on loading would remain that of
  // the first test.
  vi.resetModules();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
  vi.unstubAllGlobals();
});

async function start(facts: Partial<ProcessFacts> = {}, profile: object = {}) {
  vi.stubGlobal("__LNQ_DODAZEZEV_BUILD_PROFILE__", { ...deployment.buildProfile, ...profile });
  const { startDiagnosticsUploader } = await import("./start-diagnostics-uploader");
  const shell = new ShellDouble({ platform: "darwin", isPackaged: true, ...facts });
  const show = emptyShow({}, shell);
  const readUploadStorage = vi.fn(async () => ({ records: [], receipt: null }));
  const store = { readUploadStorage, saveUploadReceipt: async () => undefined };
  const uploader = startDiagnosticsUploader({ shell, show }, store);
  /** How often the log is read within these seconds. */
  const runsWithin = async (seconds: number) => {
    // Only reads in the coming span count, not those before it.
    readUploadStorage.mockClear();
    await vi.advanceTimersByTimeAsync(seconds * 1000);
    return readUploadStorage.mock.calls.length;
  };
  return { shell, show, uploader, runsWithin };
}

test("looks for failures from time to time, and soon after the computer has slept", async () => {
  const { shell, uploader, runsWithin } = await start();
  // The first read comes after 10 seconds and the next one a minute later, so the spans ending at
  // 69.9 and 129.9 seconds contain one each.
  expect(await runsWithin(9.9)).toBe(0);
  expect(await runsWithin(60)).toBe(1);
  expect(await runsWithin(60)).toBe(1);
  shell.power.tell("resumed", undefined);
  expect(await runsWithin(1)).toBe(1);
  uploader.stop();
  shell.power.tell("resumed", undefined);
  expect(await runsWithin(600)).toBe(0);
});

test("waits while one cue follows another", async () => {
  const { show, runsWithin } = await start();
  // A change every 2 seconds never leaves the 3 seconds of CUE_REST_MS. The last one is at 28
  // seconds, so the rest ends at 31 and the read follows before 32.
  for (let second = 0; second < 30; second += 2) {
    raiseRenderRevision(show);
    expect(await runsWithin(2)).toBe(0);
  }
  expect(await runsWithin(2)).toBe(1);
});

// Each case breaks one condition of `mayReport`. The defaults of `start` meet those for the
// platform and the packaging.
test.each<{ where: string; facts?: Partial<ProcessFacts>; profile?: object; isCheck?: boolean }>([
  { where: "on Windows", facts: { platform: "win32" } },
  { where: "in a developer's run", facts: { isPackaged: false } },
  { where: "without a service", profile: { apiBaseUrl: "" } },
  { where: "in a development build", profile: { channel: "development" } },
  { where: "while the program checks itself", isCheck: true },
])("reports nothing $where", async ({ facts, profile, isCheck }) => {
  vi.stubEnv("LANTERNQUILL_DODAZEZEV_PACKAGED_SMOKE", isCheck ? "1" : "");
  const { runsWithin } = await start(facts, profile);
  expect(await runsWithin(600)).toBe(0);
});
