/*
 * Checks that the strict schema for cached offline events accepts an unchanged event from
 * `createOfflineEvent`, but refuses it once a single field is replaced or added.
 */
import { createOfflineEvent } from "@lanternquill/projection-core/session/offline-ledger";
import { expect, test } from "vitest";
import { LocalProjectionOfflineEventSchema } from "./offline-event-record";

const event = createOfflineEvent({
  tenantId: "0b8f6f0e-3c57-4f5b-8f43-5f2d7a9e6c21",
  showId: "hamlet",
  jobId: "c4e7b1a0-95d3-4e6f-b8a2-1f6c0d3e7a43",
  commandType: "blackout",
});

test("stores an event as the projection records it", () => {
  expect(LocalProjectionOfflineEventSchema.parse(event)).toEqual(event);
});

// The time has an offset, which `z.iso.datetime()` refuses by default. `caption` is an unknown
// key, which a strict object refuses.
test.each([
  { outputId: "screen-b" },
  { broadcastId: "" },
  { sequence: 100_001 },
  { sequence: 2.5 },
  { commandType: "end_show" },
  { issuedAt: "2030-03-01T19:30:00.000+01:00" },
  { caption: "Who's there?" },
])("refuses an event with %j", (change) => {
  expect(LocalProjectionOfflineEventSchema.safeParse({ ...event, ...change }).success).toBe(false);
});
