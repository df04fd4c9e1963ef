/*
 * Checks what the operator sees about delivery to the phones. Each case starts from a fully
 * confirmed, connected input and overrides one or two fields, so the result can be traced to that
 * change. The cases cover tone, resync control, acknowledgements and viewer count.
 */
import { expect, test } from "vitest";
import { type ProjectionPhoneDeliveryInput, presentProjectionPhoneDelivery } from "./presentation";

/**
 * The cloud values equal the local ones and no resync is pending, which is the only connected
 * combination that gives "ready".
 */
const delivered: ProjectionPhoneDeliveryInput = {
  status: "connected",
  viewerCount: 240,
  localLive: true,
  localBlackout: false,
  cloudLive: true,
  cloudBlackout: false,
  resyncStatus: "none",
};

test.each([
  { name: "everything is confirmed", change: {}, tone: "ready", resync: "hidden" },
  { name: "going live is not confirmed yet", change: { cloudLive: null }, tone: "warning", resync: "hidden" },
  { name: "the blackout differs", change: { cloudBlackout: true }, tone: "warning", resync: "hidden" },
  { name: "the phones are behind", change: { resyncStatus: "needed" }, tone: "warning", resync: "offered" },
  {
    name: "a resync is in progress",
    change: { resyncStatus: "publishing" },
    tone: "warning",
    resync: "shown",
  },
  { name: "the resync failed", change: { resyncStatus: "failed" }, tone: "danger", resync: "offered" },
  { name: "the cloud is ahead", change: { resyncStatus: "blocked" }, tone: "danger", resync: "shown" },
  { name: "connecting", change: { status: "connecting" }, tone: "warning", resync: "hidden" },
  {
    name: "disconnected, whatever the resync status",
    change: { status: "disconnected", resyncStatus: "blocked" },
    tone: "muted",
    resync: "hidden",
  },
  { name: "replaced by another station", change: { status: "replaced" }, tone: "danger", resync: "hidden" },
] as const)("phone delivery: $name", ({ change, tone, resync }) => {
  const view = presentProjectionPhoneDelivery({ ...delivered, ...change });
  // An actionable resync is also visible, so the actionable flag has to be tested first. Otherwise
  // "offered" could never result.
  const shownResync = view.resyncActionable ? "offered" : view.resyncVisible ? "shown" : "hidden";
  expect({ tone: view.deliveryTone, resync: shownResync }).toEqual({ tone, resync });
});

// The cloud values still equal the local ones here. Only the status differs from "connected", and
// that alone withdraws both acknowledgements.
test("nothing is confirmed without a connection", () => {
  const view = presentProjectionPhoneDelivery({ ...delivered, status: "degraded" });
  expect([view.liveAcknowledged, view.blackoutAcknowledged]).toEqual([false, false]);
});

// -1 is a safe integer and is raised to 0, while 2.5 and NaN fail the integer check.
test.each([-1, 2.5, Number.NaN])("a viewer count of %d is shown as 0", (viewerCount) => {
  expect(presentProjectionPhoneDelivery({ ...delivered, viewerCount }).viewerCount).toBe(0);
});
