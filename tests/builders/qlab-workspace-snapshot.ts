/*
 * Supplies one fixed state with a connected receiver, armed input and a last GO that was applied.
 * Each call creates new objects, so a test can change its snapshot without affecting others.
 */
import type { QlabWorkspaceSnapshot } from "../../src/common/qlab/window-contract";

/** A snapshot in which QLab controls the show. */
export function qlabWorkspaceSnapshot(): QlabWorkspaceSnapshot {
  // The target index counts from 0, so index 4 belongs to cue number "5".
  return {
    platformSupported: true,
    preparationAllowed: true,
    confirmedCueSet: false,
    copiedCues: [],
    qlabEnabled: true,
    qlabEnabledKnown: true,
    qlabConfigured: true,
    drag: { status: "idle", transferId: null, count: 0, code: null },
    authoringProgress: { phase: "writing", completed: 4, total: 4 },
    input: {
      receiver: "connected",
      receiverOwner: "borrowed",
      armed: true,
      follow: true,
      testing: false,
      lastInput: {
        eventId: "go-1",
        targetIndex: 4,
        lineId: "line-5",
        cueNumber: "5",
        label: "Cue 5",
        result: "applied",
        reason: null,
        receivedAt: "2026-03-01T20:30:00+01:00",
      },
      code: null,
    },
  };
}
