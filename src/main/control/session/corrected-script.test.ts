/*
 * Checks that phones switch to a corrected script without showing a wrong line, also around
 * intermissions, blackouts, slow answers and lost connections. The operator's actions go through a
 * control session to a practice cloud, and the tests compare what the phone has shown, what the
 * session's snapshot says and which commands the cloud has received. Before each test, a fresh
 * cloud, operator and phone are brought to the line with index 1 of a live show, so one further
 * step leads to `lines[2]` and two lead to `lines[3]`. An empty text in `phone.shown` means that
 * the phone is dark.
 */
import { setTimeout as pause } from "node:timers/promises";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { PracticeOperator } from "../../../../tests/builders/practice-operator";
import { firstShowOf } from "../../../../tests/builders/practice-station";
import type { Phone } from "../../../../tools/practice-cloud/phone";
import { type PracticeCloud, startPracticeCloud } from "../../../../tools/practice-cloud/practice-cloud";
import { createSigningKey } from "../../../../tools/sample-show/signing-key";
import type { ContentUpdateNotice } from "../../show/services/phone-script";

const signingKey = createSigningKey();

let cloud: PracticeCloud;
let operator: PracticeOperator;
let phone: Phone;
let announced: ContentUpdateNotice[];
/** In ms. A test increases it to advance the clock. */
let clockAhead: number;

beforeEach(async () => {
  vi.spyOn(console, "warn").mockReturnValue();
  announced = [];
  clockAhead = 0;
  cloud = await startPracticeCloud({ signingKey, targetCount: 1 });
  operator = new PracticeOperator(cloud, {
    onContentUpdate: (update) => announced.push(update),
    // Reads `clockAhead` at each call, so a test can let an intermission run out in the middle of
    // a session. Real timers aren't affected.
    now: () => Date.now() + clockAhead,
  });
  phone = operator.openPhone();
  expect(await operator.connect()).toEqual({ ok: true });
  operator.act({ type: "go_live" }, { type: "next" });
  await expectInStep();
});
afterEach(async () => {
  vi.restoreAllMocks();
  // The session disconnects first, while the cloud can still answer it.
  await operator.session.disconnect();
  await cloud.close();
});

const show = () => firstShowOf(cloud);
/**
 * Content revision in the newest move that the first channel has received. It is undefined before
 * the first move, or if that move contains no revision.
 */
const usedRevision = () => {
  const moves = cloud.targets[0]?.[0]?.commands.filter(({ type }) => type === "move_to_sequence") ?? [];
  const last = moves.at(-1);
  return last && "contentRevision" in last ? last.contentRevision : undefined;
};

async function expectInStep(): Promise<void> {
  await expect.poll(() => operator.session.snapshot().resyncStatus).toBe("none");
}

/** Corrects a line in the cloud, which announces it. */
async function correct(): Promise<ContentUpdateNotice> {
  // The poll expects exactly one announcement since the setup, so a test can call this only once.
  cloud.publish(show(), { cueIndex: 4, texts: { en: "Corrected" } });
  await expect.poll(() => announced).toHaveLength(1);
  const [update] = announced as [ContentUpdateNotice];
  return update;
}

test("a correction is announced once, and commands contain its revision as soon as it is applied", async () => {
  const update = await correct();
  expect(update).toMatchObject({ contentRevision: 2, deploymentGeneration: 1 });
  const { script } = operator.session;
  // Withdrawing a correction of another job must leave the pending one in place.
  script.withdrawSubtitleRevision({ ...update, jobId: "another" });
  expect(script.pendingContentUpdate()).toEqual(update);
  operator.act({ type: "next" });
  // An announced correction doesn't count yet. Until it is applied, moves contain revision 1,
  // which the stage still shows.
  await expect.poll(usedRevision).toBe(1);

  // Revision 1 is neither older nor newer than the one in use, so nothing is marked as applied and
  // the pending correction stays. The answer only tells that the phones are in step.
  expect(await script.applyPendingContentRevision({ ...update, contentRevision: 1 })).toBe(true);
  expect(await script.applyPendingContentRevision({ ...update, jobId: "another" })).toBe(false);
  expect(await script.applyPendingContentRevision(update)).toBe(true);
  expect(script.pendingContentUpdate()).toBeNull();
  operator.act({ type: "next" });
  await expect.poll(usedRevision).toBe(2);
  // Makes the session open its streams again, now with revision 2. The correction must not be
  // announced a second time, because the tracker records only revisions above the newest known
  // one.
  for (const channel of cloud.targets.flat()) channel.dropStreams();
  await expect.poll(() => cloud.requests.at(-1)?.path, { timeout: 10_000 }).toContain("runtimeVersion=2");
  expect(announced).toHaveLength(1);
});

test("during an intermission, the phones are dark until the corrected script is in step", async () => {
  const { session } = operator;
  await session.setIntermission(Date.now() + 60_000);
  const update = await correct();
  // The intermission is needed here: without one, the method returns true and sends nothing.
  expect(await session.script.prepareContentUpdateApply()).toBe(true);
  expect(phone.shown.at(-1)).toBe("");
  await session.script.cancelContentUpdateApply();
  expect(phone.shown.at(-1)).toBe("Intermission");

  // This time nothing is cancelled. Applying the correction sends the full state, and that alone
  // must light the phones up again.
  expect(await session.script.prepareContentUpdateApply()).toBe(true);
  expect(await session.script.applyPendingContentRevision(update)).toBe(true);
  expect(phone.shown.at(-1)).toBe("Intermission");
  expect(session.snapshot()).toMatchObject({ resyncStatus: "none", cloudBlackout: false });
});

test("the intermission can end while the phones still get in step with the corrected script", async () => {
  const { session } = operator;
  await session.setIntermission(Date.now() + 60_000);
  const update = await correct();
  // The delay keeps the resync under way long enough for the poll below to see "publishing".
  cloud.faults.break("command", { delayMs: 20 });
  void session.script.applyPendingContentRevision(update);
  await expect.poll(() => session.snapshot().resyncStatus).toBe("publishing");
  expect(await session.setIntermission(null)).toBe(true);
  await expect.poll(() => phone.shown.at(-1)).toContain(show().newest.lines[1]?.texts.en);
});

test("an intermission can begin while the phones still get in step with the corrected script", async () => {
  const { session } = operator;
  // Not awaited, but the correction is already marked as applied and a resync required when the
  // call returns, so the intermission is asked for while the phones are behind.
  void session.script.applyPendingContentRevision(await correct());
  expect(await session.setIntermission(Date.now() + 60_000)).toBe(true);
  expect(phone.shown.at(-1)).toBe("Intermission");
});

test("a correction that is applied before the phones have received an intermission doesn't prevent it", async () => {
  const { session } = operator;
  const update = await correct();
  cloud.faults.break("command", { delayMs: 50, times: 1 });
  operator.act({ type: "next" });
  const asked = session.setIntermission(Date.now() + 60_000);
  // The intermission is still on its way to the phones here, so the correction requires a resync
  // in the middle of it.
  void session.script.applyPendingContentRevision(update);
  expect(await asked).toBe(true);
  await expectInStep();
  expect(phone.shown.at(-1)).toBe("Intermission");
});

test("an intermission is over as soon as the operator continues, even if the phones are slow", async () => {
  const { session } = operator;
  await session.setIntermission(Date.now() + 60_000);
  cloud.faults.break("command", { delayMs: 300, times: 1 });
  operator.act({ type: "next" });
  // The snapshot changes at once, while the phone keeps the intermission until the delayed command
  // arrives.
  expect(session.snapshot().intermissionUntil).toBeNull();
  expect(phone.shown.at(-1)).toBe("Intermission");
  await expect.poll(() => phone.shown.at(-1)).toContain(show().newest.lines[2]?.texts.en);
});

test("a correction doesn't wait long for the phones, and leaves none dark", async () => {
  const { session } = operator;
  await session.setIntermission(Date.now() + 60_000);
  await correct();
  // Longer than the 5000 ms that the session waits for an answer. It gives up after 5 s with the
  // phones still lit; about 2 s later they go dark after all, and the cancellation that was left
  // waiting for this lights them up again.
  cloud.faults.break("command", { delayMs: 7000, times: 1 });
  expect(await session.script.prepareContentUpdateApply()).toBe(false);
  expect(phone.shown.at(-1)).toBe("Intermission");
  await expect
    .poll(() => phone.shown.slice(-3), { timeout: 5000 })
    .toEqual(["Intermission", "", "Intermission"]);
});

test.each([
  { name: "continues the show", before: [], meanwhile: [{ type: "next" }] },
  {
    name: "ends a blackout",
    before: [{ type: "blackout" }],
    meanwhile: [{ type: "next" }, { type: "reactivate" }],
  },
] as const)(
  "phones that go dark for a correction follow the operator, who $name instead",
  async (operation) => {
    const { session } = operator;
    operator.act(...operation.before);
    await session.setIntermission(Date.now() + 60_000);
    await correct();
    // Not awaited, so that the operator acts while the request to darken is still being answered.
    const prepared = session.script.prepareContentUpdateApply();
    operator.act(...operation.meanwhile);
    await prepared;
    await session.script.cancelContentUpdateApply();
    await expectInStep();
    operator.act({ type: "next" });
    await expect.poll(() => phone.shown.at(-1)).toContain(show().newest.lines[3]?.texts.en);
  },
);

test("if the intermission ends during a correction, the phones follow in the dark until the operator lights them up", async () => {
  const { session } = operator;
  await session.setIntermission(Date.now() + 60_000);
  const update = await correct();
  expect(await session.script.prepareContentUpdateApply()).toBe(true);
  // Passes the end of the intermission by at least 1 ms. It must happen after the phones are dark,
  // since an intermission that is over wouldn't darken them.
  clockAhead = 60_001;
  expect(await session.script.applyPendingContentRevision(update)).toBe(true);
  // Phones can be in step and dark at once: the resync gives them the new script but doesn't end
  // the blackout.
  expect(session.snapshot()).toMatchObject({ resyncStatus: "none", cloudBlackout: true });
  operator.act({ type: "set_hide_character_names", active: false }, { type: "next" });
  await expect.poll(usedRevision).toBe(2);
  expect(phone.shown.at(-1)).toBe("");
  operator.act({ type: "blackout" }, { type: "reactivate" });
  await expect.poll(() => phone.shown.at(-1)).toContain(show().newest.lines[2]?.texts.en);
});

test("if a correction is cancelled after the intermission, the phones stay dark until the operator lights them up", async () => {
  const { session } = operator;
  await session.setIntermission(Date.now() + 60_000);
  await correct();
  expect(await session.script.prepareContentUpdateApply()).toBe(true);
  clockAhead = 60_001;
  // The newest entry is the empty text of the darkening. A slice from `length - 1` that holds
  // nothing else proves that no text has appeared since.
  const { length } = phone.shown;
  await session.script.cancelContentUpdateApply();
  operator.act({ type: "next" });
  await session.whenPublished();
  // They would show the last line of the old act otherwise.
  expect(phone.shown.slice(length - 1)).toEqual([""]);
  operator.act({ type: "blackout" }, { type: "reactivate" });
  await expect.poll(() => phone.shown.at(-1)).toContain(show().newest.lines[2]?.texts.en);
});

test("the phones follow a corrected script although a step in the old one was refused meanwhile", async () => {
  const update = await correct();
  const json = { code: "content_revision_conflict", contentRevision: 2 };
  // The refusal comes after 100 ms and the correction is applied after about 20 ms, so the
  // conflict names a revision that the session already uses by then.
  cloud.faults.break("command", { status: 409, json, delayMs: 100, times: 1 });
  operator.act({ type: "next" });
  // The step is on its way by then.
  await pause(20);
  await operator.session.script.applyPendingContentRevision(update);
  const text = show().newest.lines[2]?.texts.en;
  await expect.poll(() => phone.shown.at(-1)).toContain(text);
});

test("a new deployment of the show ends the connection, whatever its script contains", async () => {
  for (const channel of cloud.targets.flat()) channel.announce({ type: "runtime_deployment_replaced" });
  await expect.poll(() => operator.session.snapshot().status).toBe("replaced");
  // Gives a late announcement time to arrive, as an empty list would prove little right after the
  // change of status.
  await pause(50);
  expect(announced).toEqual([]);
});

test("commands contain the revision of a correction that was applied while the connection was lost", async () => {
  const update = await correct();
  for (const channel of cloud.targets.flat()) channel.dropStreams();
  await expect.poll(() => operator.session.snapshot().status).toBe("offline");
  // False only means that the phones can't follow yet. The revision is marked as applied before
  // the connection is checked, so the commands after the reconnection contain it.
  expect(await operator.session.script.applyPendingContentRevision(update)).toBe(false);
  operator.act({ type: "next" });
  await expect.poll(() => operator.session.snapshot().resyncStatus, { timeout: 10_000 }).toBe("none");
  operator.act({ type: "next" });
  await expect.poll(usedRevision).toBe(2);
});

test("phones that missed the end of a correction follow the operator, who ends a blackout", async () => {
  const { session } = operator;
  await session.setIntermission(Date.now() + 60_000);
  const update = await correct();
  expect(await session.script.prepareContentUpdateApply()).toBe(true);
  // Fails one command, so the phones miss the change and stay dark from the preparation. The
  // correction is then applied without bringing them in step at once, and a later resync has to do
  // so.
  cloud.faults.break("command", { status: 503, times: 1 });
  operator.act({ type: "blackout" });
  await session.whenPublished();
  expect(await session.script.applyPendingContentRevision(update)).toBe(false);
  await expectInStep();
  // Must end both reasons for the darkness, the operator's blackout and the correction, or the
  // next line would stay hidden.
  operator.act({ type: "reactivate" });
  await session.whenPublished();
  operator.act({ type: "next" });
  await expect.poll(() => phone.shown.at(-1)).toContain(show().newest.lines[2]?.texts.en);
});
