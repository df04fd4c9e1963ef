/*
 * Follows a text correction from its proposal through staging to activation at two control
 * targets. Each test starts with a new cloud, an admitted operator and one pending correction of
 * the line at index 2. `central` and `stage` speak to the API, while `at` speaks to a single
 * target. The tests depend on the order of these calls, because each call changes what the next
 * one reports.
 */
import { randomUUID } from "node:crypto";
import { afterEach, beforeEach, expect, test } from "vitest";
import { createSigningKey } from "../sample-show/signing-key";
import { type PracticeCloud, startPracticeCloud } from "./practice-cloud";
import type { PublishedShow } from "./published-show";

const NEW_TEXT = { en: "A corrected line." };

let cloud: PracticeCloud;
let show: PublishedShow;
let credential: string;
let pendingId: string;

beforeEach(async () => {
  // Two targets are the least with which one can have gone over while the other hasn't.
  cloud = await startPracticeCloud({ signingKey: createSigningKey(), targetCount: 2 });
  [show] = cloud.shows as [PublishedShow];
  const admission = { deviceId: "projector-of-this-test", replaceExisting: false, contentRevision: 1 };
  credential = cloud.leases.admit(show, admission).credential;
  pendingId = show.propose({ cueIndex: 2, texts: NEW_TEXT }).id;
});
afterEach(() => cloud.close());

/**
 * Adds the current credential to each body and returns the JSON without looking at the status, so
 * a refusal shows up only where a test matches the result.
 */
async function post(url: string, body: object): Promise<unknown> {
  const reply = await fetch(url, {
    method: "POST",
    headers: { "content-type": "application/json" },
    body: JSON.stringify({ ...body, credential }),
  });
  return reply.json();
}

const central = (path: string, body: object) =>
  post(
    `${cloud.apiBaseUrl}/runtime/shows/${show.scope.replace(":", "/")}/live-subtitles/pending${path}`,
    body,
  );

const at = (target: number, action: "read" | "activate" | "cancel") =>
  post(`${cloud.targetUrls[target]}/subtitles?scope=${encodeURIComponent(show.scope)}`, {
    action,
    pendingId,
    attemptId: randomUUID(),
  });

/**
 * Staging the same correction again is part of two tests, so this has to work more than once for
 * one `pendingId`.
 */
const stage = () => central("/apply", { pendingId, regionalActivation: true });

test("a correction reaches the packages when it is staged, and the phones when it is activated", async () => {
  expect(await central("", {})).toMatchObject({ pending: { id: pendingId, expectedVersion: 1 } });
  expect(await at(0, "read")).toMatchObject({ status: "retained", pendingId: null, contentRevision: 1 });
  await stage();
  expect(show.newest.lines[2]?.texts.en).toBe(NEW_TEXT.en);
  // Staging alone moves no target: it still reports revision 1 and merely knows of revision 2.
  expect(await at(1, "read")).toMatchObject({ pendingId, contentRevision: 1, stagedRevision: 2 });
  for (const target of [0, 1]) {
    expect(await at(target, "activate")).toMatchObject({ status: "applied", contentRevision: 2 });
  }
  // The correction stops being pending only after both targets have been activated.
  expect(await central("", {})).toMatchObject({ pending: null, contentRevision: 2 });
});

test("a correction can be taken back until the first target has gone over", async () => {
  await stage();
  expect(await at(0, "cancel")).toMatchObject({ status: "retained", contentRevision: 1 });
  // Cancelling also takes the new text out of the newest package, not just out of the target.
  expect(show.newest.lines[2]?.texts.en).not.toBe(NEW_TEXT.en);
  await stage();
  await at(0, "activate");
  // Once target 0 has activated, the cancellation at target 1 reports the correction as applied
  // there instead of withdrawing it.
  expect(await at(1, "cancel")).toMatchObject({ status: "applied", contentRevision: 2 });
});

test("an independent target keeps its script until it is asked itself", async () => {
  // Has to be set before staging and activation, whose effect on the other target it changes.
  show.areTargetsIndependent = true;
  await stage();
  await at(0, "activate");
  expect(await at(1, "cancel")).toMatchObject({ status: "retained", pendingId: null, contentRevision: 1 });
  // After its cancellation this target no longer knows the correction, so activating it changes
  // nothing until it is staged again.
  expect(await at(1, "activate")).toMatchObject({ status: "retained" });
  // Target 0 has gone over and target 1 hasn't, so the correction remains pending and is marked as
  // applying.
  expect(await central("", {})).toMatchObject({ pending: { id: pendingId, applying: true } });
  await stage();
  expect(await at(1, "activate")).toMatchObject({ status: "applied", contentRevision: 2 });
  expect(await central("", {})).toMatchObject({ pending: null });
});
