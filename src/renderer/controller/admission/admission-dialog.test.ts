/*
 * Runs the admission dialog against a fake bridge and a fake view, with time under the test's
 * control. The helper keeps one replaceable snapshot, records bridge requests in `sent` and view
 * calls in `seen`, and hands out scripted answers to Go Live. A test makes a request, then moves
 * the story on with new snapshots or by advancing the clock, and compares both logs. Because the
 * logs are separate arrays, they prove the order within each, but not between a request and a view
 * call.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { DodazezevActionResult } from "../../../common/contract/action-result";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { liveAt, preparedShow } from "../prepared-show.test-data";
import { DozAdmissionDialog } from "./admission-dialog";

// The fake clock must be in place before a dialog sets its timers, or the 2.5 and 15 second waits
// would run in real time.
beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

const done: DodazezevActionResult = { ok: true, code: "ok" };
/**
 * The dialog chooses its next step by the diagnostic code: `OFFLINE` leads to the offer to start
 * locally, `CONNECTING` to the wait for the phones.
 */
const phonesAre = (state: string): DodazezevActionResult => ({
  ok: false,
  code: "cloud_not_connected",
  diagnosticCode: `DODAZEZEV_GO_LIVE_${state}`,
});

/** Creates a dialog whose Go Live requests get the given answers in order. */
function admission(
  answers: readonly (DodazezevActionResult | Promise<DodazezevActionResult>)[],
  first = preparedShow(),
) {
  let snapshot = first;
  // Answers are taken off a copy, so the caller's array stays as it was.
  const waiting = [...answers];
  const sent: string[] = [];
  const seen: string[] = [];
  const page = { showsWait: false };
  const dialog = new DozAdmissionDialog({
    bridge: {
      applyOperatorAction: async (action) => {
        sent.push(JSON.stringify(action));
        // Once the scripted answers are used up, further starts succeed. An answer may also be a
        // promise, which keeps the start pending until it resolves.
        return waiting.shift() ?? done;
      },
      cancelUnlockShow: async () => {
        sent.push("cancel");
        return done;
      },
      getSnapshot: async () => snapshot,
      unlockShow: async () => done,
    },
    snapshot: () => snapshot,
    inConsole: () => true,
    render: (next) => {
      // The dialog must react to the snapshot first, so that `showsWait` holds the step it has
      // reached afterwards.
      dialog.sync(next);
      page.showsWait = dialog.isWaiting;
    },
    enter: (surface) => seen.push(`enter ${surface}`),
    reportRefusal: (message) => seen.push(message),
    view: {
      password: () => "elsinore",
      show: (kind, _snapshot, isPending) => seen.push(isPending ? `${kind}, busy` : kind),
      close: () => seen.push("closed"),
    },
  });
  const show = (next: DodazezevSnapshot) => {
    // The dialog reads the current snapshot again while it handles `sync`, so the new one must be
    // stored first.
    snapshot = next;
    dialog.sync(next);
  };
  return { dialog, page, sent, seen, show };
}

const { packageId } = preparedShow().package ?? {};
/**
 * Requests are compared as JSON text, so the key order counts. Overriding `sequence` keeps its
 * place, and `audience` comes last, as in the dialog's request.
 */
const goLive = (more: object = {}) => JSON.stringify({ type: "go_live", packageId, sequence: 4, ...more });

test("a show whose phones are ready starts without a dialog", async () => {
  const { dialog, sent, seen } = admission([done]);
  await dialog.requestGoLive(4);
  expect([sent, seen]).toEqual([[goLive()], ["closed"]]);
});

test("without the audience service, the operator can start on this computer only", async () => {
  const { dialog, sent, seen } = admission([phonesAre("OFFLINE"), done]);
  await dialog.requestGoLive(4);
  expect(seen).toEqual(["local"]);
  await dialog.startLocal();
  expect(sent).toEqual([goLive(), goLive({ audience: "local" })]);
  expect(seen.at(-1)).toBe("closed");
});

test("the operator sees that a start waits, for example until the phones have ended the last show", async () => {
  const { dialog, seen } = admission([new Promise((resolve) => setTimeout(resolve, 5000, done))]);
  const starting = dialog.requestGoLive(4);
  // The silent period ends at 2500 ms and the answer comes at 5000 ms, so at 3000 ms the dialog is
  // open and busy.
  await vi.advanceTimersByTimeAsync(3000);
  expect(seen).toEqual(["waiting, busy"]);
  await vi.advanceTimersByTimeAsync(2000);
  await starting;
  expect(seen.at(-1)).toBe("closed");
});

test("a show starts as soon as its phones have connected", async () => {
  const { dialog, sent, seen, show } = admission([phonesAre("CONNECTING"), done]);
  await dialog.requestGoLive(4);
  show(preparedShow({ phoneControl: { status: "connected" } }));
  // `sync` doesn't wait for the start it triggers. Advancing by 0 ms lets the answer arrive and
  // close the dialog.
  await vi.advanceTimersByTimeAsync(0);
  expect([sent, seen]).toEqual([[goLive(), goLive()], ["closed"]]);
});

test("a show that waits for its phones starts at the cue that the operator has moved to", async () => {
  const { dialog, sent, show } = admission([phonesAre("CONNECTING"), done]);
  await dialog.requestGoLive(4);
  dialog.startAt(7);
  show(preparedShow({ phoneControl: { status: "connected" } }));
  expect(sent.at(-1)).toBe(goLive({ sequence: 7 }));
});

test("if the phones don't connect in time, the operator can choose how to start", async () => {
  const { dialog, page, sent, seen } = admission([phonesAre("CONNECTING")]);
  await dialog.requestGoLive(4);
  // At 2000 ms the dialog is still hidden, though the page already shows the wait. It opens at
  // 2500 ms, is unchanged at 14,999 ms, and gives up at 15,000 ms.
  await vi.advanceTimersByTimeAsync(2000);
  expect([seen, page.showsWait]).toEqual([[], true]);
  await vi.advanceTimersByTimeAsync(12_999);
  expect([seen, page.showsWait]).toEqual([["waiting"], true]);
  await vi.advanceTimersByTimeAsync(1);
  expect(page.showsWait).toBe(false);
  expect([sent, seen]).toEqual([
    [goLive(), "cancel"],
    ["waiting", "waiting, busy", "password"],
  ]);
});

test("if another station turns out to control the phones, the password is requested at once", async () => {
  const { dialog, sent, seen, show } = admission([phonesAre("CONNECTING")]);
  await dialog.requestGoLive(4);
  // Needing a password isn't enough to end the wait while the status is still `connecting`. Only
  // `replaced` does that.
  show(preparedShow({ phoneControl: { status: "connecting", requiresUnlock: true } }));
  expect(seen).toEqual([]);
  show(preparedShow({ phoneControl: { status: "replaced", requiresUnlock: true } }));
  await vi.advanceTimersByTimeAsync(20_000);
  expect([sent, seen]).toEqual([[goLive()], ["password"]]);
});

test("the operator can stop waiting for the phones and start without them", async () => {
  const { dialog, sent, seen } = admission([phonesAre("CONNECTING"), done]);
  await dialog.requestGoLive(4);
  await vi.advanceTimersByTimeAsync(3000);
  await dialog.startLocal();
  expect(sent).toEqual([goLive(), goLive({ audience: "local" })]);
  // This passes the 15 second limit. A wait timer left running would add a cancellation to `sent`.
  await vi.advanceTimersByTimeAsync(15_000);
  expect([sent.length, seen.at(-1)]).toEqual([2, "closed"]);
});

test("the dialog stays open when the account signs in, but closes for another account", () => {
  const { dialog, seen, show } = admission(
    [],
    preparedShow({ cloudAccountEmail: null, dozAccess: "locked" }),
  );
  dialog.requestUnlock("console");
  show(preparedShow({ cloudAccountEmail: "operator@example.com" }));
  // The first sign-in has fixed the account of this request, and a missing account doesn't count
  // as a change.
  show(preparedShow({ cloudAccountEmail: null }));
  expect(seen).toEqual(["unlock"]);
  show(preparedShow({ cloudAccountEmail: "understudy@example.com" }));
  expect(seen).toEqual(["unlock", "closed"]);
});

test("a password that the cloud refuses late is requested again, once", () => {
  const { seen, show } = admission([]);
  const refused = { ok: false, code: "doz_unlock_failed" } as const;
  // Both snapshots carry the same refusal. It is shown again only after a snapshot without one has
  // come between.
  for (const _ of ["first", "second"]) show(preparedShow({ dozAccess: "locked", dozRefusal: refused }));
  expect(seen).toEqual(["unlock"]);
});

test("the dialog closes if the show goes live in another way", async () => {
  const { dialog, seen, show } = admission([phonesAre("OFFLINE")]);
  await dialog.requestGoLive(4);
  show(liveAt(4));
  expect(seen.at(-1)).toBe("closed");
});

test("the dialog closes if another show is opened", async () => {
  const { dialog, sent, seen, show } = admission([phonesAre("OFFLINE")]);
  await dialog.requestGoLive(4);
  // A different package no longer matches the pending request, so the dialog closes and the main
  // process is told to cancel.
  show(preparedShow({ package: { packageId: "other" } }));
  expect([sent.at(-1), seen.at(-1)]).toEqual(["cancel", "closed"]);
});
