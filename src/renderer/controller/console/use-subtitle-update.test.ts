// @vitest-environment happy-dom
import { act, renderHook } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { uuid } from "../../../../tests/builders/snapshots";
import { preparedShow, type SnapshotChange } from "../prepared-show.test-data";
import { useSubtitleUpdate } from "./use-subtitle-update";

/**
 * Differs from the id of the pending operator update, so the tests can tell which correction was
 * chosen.
 */
const jobId = uuid(201);
const contentUpdate = {
  jobId,
  contentRevision: 2,
  deploymentGeneration: 1,
  updatedAt: "2030-01-01T00:00:00Z",
  status: "ready",
  changedLineCount: 1,
  failureCode: null,
  canApply: true,
} as const;
const operatorUpdate = {
  enabled: true,
  pending: { id: uuid(7), expectedVersion: 1, applying: false },
  applying: false,
  progress: null,
  error: null,
  checkError: null,
  outcome: null,
  canApply: true,
} as const;

/**
 * Renders the hook with a bridge whose answers can be switched from accepted to refused during a
 * test.
 */
function follow(cloudPackages: SnapshotChange["cloudPackages"]) {
  let isAccepted = true;
  // Reads the flag when a request is made, so a refusal only affects later attempts.
  const answer = async () =>
    isAccepted ? ({ ok: true, code: "ok" } as const) : ({ ok: false, code: "live_locked" } as const);
  const bridge = {
    activatePendingCloudPackage: vi.fn(answer),
    downloadCloudPackage: vi.fn(answer),
  };
  const { result, rerender } = renderHook(
    (shown: SnapshotChange["cloudPackages"]) =>
      useSubtitleUpdate(bridge, preparedShow({ cloudPackages: shown })),
    { initialProps: cloudPackages },
  );
  return {
    bridge,
    see: rerender,
    // Has to be called again after each step, because a result read earlier belongs to an older
    // render.
    update: () => result.current,
    refuse: () => {
      isAccepted = false;
    },
  };
}

test("a correction that needs approval comes before one that doesn't", () => {
  const { bridge, update } = follow({ operatorUpdate, contentUpdate });
  expect(update().pending?.id).toBe(uuid(7));
  update().apply(uuid(7));
  // With an operator update pending, the request carries both ids. A content update alone is
  // requested by its job id only, as the next test shows.
  expect(bridge.activatePendingCloudPackage).toHaveBeenCalledWith(jobId, uuid(7));
  const idle = follow({ operatorUpdate: { ...operatorUpdate, pending: null }, contentUpdate });
  expect(idle.update().pending?.id).toBe(jobId);
});

test("each attempt to apply a correction has its own outcome", async () => {
  const { bridge, update, refuse } = follow({ contentUpdate });
  await act(async () => update().apply(jobId));
  expect(update()).toMatchObject({ applying: false, outcome: { status: "applied" } });
  expect(bridge.activatePendingCloudPackage).toHaveBeenCalledWith(jobId);
  refuse();
  // This act doesn't wait for the answer, so the state in between can be checked: applying again,
  // with the earlier "applied" outcome gone.
  act(() => update().apply(jobId));
  expect(update()).toMatchObject({ applying: true, outcome: null });
  // Gives the pending answer time to arrive and be rendered.
  await act(async () => undefined);
  expect(update().outcome).toEqual({ status: "retained", pendingId: jobId });
});

test("a correction that leaves the snapshot before the request is answered is still shown as applied", async () => {
  const idle = { ...operatorUpdate, pending: null };
  const { update, see } = follow({ operatorUpdate: idle, contentUpdate });
  act(() => update().apply(jobId));
  // The correction disappears while its request is still open, so the hook can't rely on the
  // snapshot to know what is being applied.
  see({ operatorUpdate: idle, contentUpdate: null });
  expect(update().applying).toBe(true);
  await act(async () => undefined);
  // The notice stays, to show that the correction was applied.
  expect(update()).toMatchObject({ enabled: true, applying: false, outcome: { status: "applied" } });
  // Another correction appears and goes away again. After that the old outcome must not return,
  // and the failed check is shown instead.
  see({ operatorUpdate, contentUpdate: null });
  see({ operatorUpdate: { ...idle, checkError: "unavailable" }, contentUpdate: null });
  expect(update()).toMatchObject({ outcome: null, checkError: "unavailable" });
});

test("a failed correction is downloaded again, and a download in progress is shown", async () => {
  // The snapshot says that this update can't be applied, yet the hook offers the action, because
  // for a failed update it starts a new download instead of an activation.
  const failed = follow({ contentUpdate: { ...contentUpdate, status: "error", canApply: false } });
  expect(failed.update().canApply).toBe(true);
  await act(async () => failed.update().apply(jobId));
  expect(failed.bridge.downloadCloudPackage).toHaveBeenCalledWith(jobId);
  const downloading = follow({ contentUpdate: { ...contentUpdate, status: "downloading", canApply: false } });
  expect(downloading.update()).toMatchObject({ canApply: false, waitingReason: "Syncing and verifying…" });
});

// The hint must appear for both kinds of correction, so each is rendered with the same failure.
test("if the computer's date is the reason, the operator is asked to check it", () => {
  const failure = { operation: "verify", kind: "wrong_date", httpStatus: null, invalidFields: [] } as const;
  const hint = /date and time/;
  expect(follow({ operatorUpdate, failure }).update().failureHint).toMatch(hint);
  expect(follow({ contentUpdate, failure }).update().failureHint).toMatch(hint);
});
