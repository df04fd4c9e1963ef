/*
 * Runs a practice operator against a practice cloud with two targets and checks which texts its
 * phones end up showing while commands are delayed, refused or lost. Each test starts with a new
 * cloud, two open phones and a connected operator. A test makes the operator act, often after
 * telling `cloud.faults` how the next requests should go wrong, and then polls until the phones
 * and the session's snapshot agree. Faults have to be set before the action they should hit. Where
 * the way to the result matters too, a test compares the history in `shown`, in which an empty
 * text stands for a dark phone.
 */
import { setTimeout as pause } from "node:timers/promises";
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { PracticeOperator } from "../../../../tests/builders/practice-operator";
import { firstShowOf } from "../../../../tests/builders/practice-station";
import type { LeaseClaims } from "../../../../tools/practice-cloud/operator-leases";
import type { Phone } from "../../../../tools/practice-cloud/phone";
import { type PracticeCloud, startPracticeCloud } from "../../../../tools/practice-cloud/practice-cloud";
import type { ShowChannel } from "../../../../tools/practice-cloud/show-channel";
import { createSigningKey } from "../../../../tools/sample-show/signing-key";
import type { DodazezevOperatorAction } from "../../../common/contract/operator-action";

const signingKey = createSigningKey();
/** Long enough for a lost connection to be opened again. */
const backInStep = { timeout: 10_000 };
const next = { type: "next" } as const;

let cloud: PracticeCloud;
let operator: PracticeOperator;
/**
 * The helpers read this variable at every poll, so a test that moves to the other target only has
 * to assign that target's phones.
 */
let phones: readonly Phone[];

beforeEach(async () => {
  vi.spyOn(console, "warn").mockReturnValue();
  cloud = await startPracticeCloud({ signingKey, targetCount: 2 });
  operator = new PracticeOperator(cloud);
  phones = [operator.openPhone(), operator.openPhone()];
  expect(await operator.connect()).toEqual({ ok: true });
});
afterEach(async () => {
  vi.restoreAllMocks();
  // The operator leaves before the cloud closes, so that the session doesn't have to deal with a
  // cloud that vanishes while it is connected.
  await operator.session.disconnect();
  await cloud.close();
});

/**
 * An index without a line gives undefined, which `expectOnPhones` would also accept from phones
 * that haven't shown anything yet. Tests therefore have to stay within the sample show.
 */
const lineOf = (index: number) => firstShowOf(cloud).newest.lines[index]?.texts.en;
const state = () => operator.session.snapshot();

async function expectOnPhones(text: string | undefined): Promise<void> {
  // Only the latest text of each phone counts, so cues passed on the way don't matter here. The
  // expected pair also means that `phones` has to hold exactly two.
  await expect.poll(() => phones.map(({ shown }) => shown.at(-1)), backInStep).toEqual([text, text]);
}

/**
 * The text is awaited first, then the session's own view, because the phones can show a cue before
 * the session has heard of it. The check for unexpected texts comes last and isn't repeated.
 */
async function expectInStepAt(index: number): Promise<void> {
  await expectOnPhones(lineOf(index));
  await expect.poll(() => state().resyncStatus, backInStep).toBe("none");
  expect(phones.map((phone) => operator.unexpectedTextOn(phone))).toEqual([undefined, undefined]);
}

test("fifty quick steps end on the right cue on every phone", async () => {
  operator.act({ type: "go_live" });
  await expectInStepAt(0);
  for (let step = 0; step < 50; step += 1) {
    operator.act(next);
    // Pauses after steps 0, 7, 14 and so on up to 49, so the steps come in bursts of seven.
    // Without a pause the loop would never yield, and no reply could arrive between two steps.
    if (step % 7 === 0) await pause(5);
  }
  await expectInStepAt(50);
});

test("phones light up only once at Go Live, even if they haven't reported yet what they show", async () => {
  operator.act({ type: "go_live" });
  await expectInStepAt(0);
  // A second resync would come after the phones are already in step, so it needs time to show up
  // in the history.
  await pause(300);
  expect(phones[0]?.shown).toEqual(["The show has not begun.", "", lineOf(0)]);
});

test("phones that stay behind get in step by themselves", async () => {
  operator.act({ type: "go_live" }, next);
  await expectInStepAt(1);
  const [channel] = cloud.targets[0] ?? [];
  const { leaseId } = channel?.operator ?? {};
  // The event carries the id of the present lease but reports cue 0, while the operator is at cue
  // 1. To the session, the phones seem to lag by one.
  channel?.announce({ type: "move_to_sequence", index: 0, publisherId: `projector-${leaseId}` });
  // The doubt has to be seen first. The phones showed cue 1 before the event as well, so the next
  // check could otherwise pass before the session has handled it.
  await expect.poll(() => state().resyncStatus).toBe("needed");
  await expectInStepAt(1);
});

describe("an event that was overtaken by newer commands doesn't count:", () => {
  /** Stamp of a command from the operator's lease, or from an earlier one. */
  const stampOf = ({ leaseId, generation }: LeaseClaims) => ({
    publisherId: `projector-${leaseId}`,
    operatorLeaseId: leaseId,
    operatorLeaseGeneration: generation,
  });
  // If this counted, the session would take the phones of a live show for not live, and only a
  // full resync could put that right.
  const notLive = { type: "show_live", index: 0, payload: { active: false } };

  let channel: ShowChannel;
  let earlierLease: LeaseClaims;

  beforeEach(async () => {
    [channel] = cloud.targets[0] as readonly [ShowChannel];
    // The outer `beforeEach` has connected already. Its lease has to be read before the operator
    // connects again, because the stamp of an earlier lease is made from it.
    earlierLease = channel.operator as LeaseClaims;
    await operator.connect();
    operator.act({ type: "go_live" });
    await expectInStepAt(0);
  });

  test.each<{ name: string; overtake: () => Promise<unknown> }>([
    {
      name: "a report of the phones, by a step that is on its way",
      overtake: async () => {
        // The delay keeps the step unanswered while both halves of the report are announced. They
        // still name cue 0, although the operator is at cue 1 by then.
        cloud.faults.break("command", { delayMs: 100, times: 1 });
        operator.act(next);
        // This stamp belongs to the present lease, so only the step in progress can make the
        // report outdated. In the other case it is the lease.
        const stamp = { ...stampOf(channel.operator as LeaseClaims), publishSequence: 99 };
        channel.announce({ type: "snapshot", index: 0, payload: { blackout: false }, ...stamp });
        channel.announce({ ...notLive, ...stamp });
      },
    },
    {
      name: "an event of an earlier lease",
      overtake: async () => {
        operator.act(next);
        channel.announce({ ...notLive, ...stampOf(earlierLease) });
      },
    },
  ])("$name", async ({ overtake }) => {
    await overtake();
    // Go Live has darkened the phones once already, so only texts from here on are searched for
    // another dark moment.
    const { length } = phones[0]?.shown ?? [];
    await expectInStepAt(1);
    // A further step shows that single commands still get through. While a resync is required,
    // only commands that hide the captions would be sent.
    operator.act(next);
    await expectInStepAt(2);
    // A full resync would darken the phones.
    expect(phones[0]?.shown.slice(length)).not.toContain("");
  });

  test("but the permission for QLab in it does", async () => {
    expect(operator.session.qlabPermission()).toBe("allowed");
    const payload = { operatorSettings: { qlabControlEnabled: false } };
    // The stamp is as old as in the case above that must be ignored, yet the permission has to
    // change from allowed to refused.
    channel.announce({ type: "operator_settings_updated", payload, ...stampOf(earlierLease) });
    await expect.poll(() => operator.session.qlabPermission()).toBe("refused");
  });
});

test("Next right after Go Live shows the second cue", async () => {
  operator.act({ type: "go_live" }, next);
  await expectInStepAt(1);
});

test("phones do not light up at a cue that the operator has left while they were dark", async () => {
  cloud.faults.break("command", { delayMs: 100, times: 4 });
  operator.act({ type: "go_live" });
  // The step has to fall into the running resync. Made earlier, it would just be part of the state
  // that Go Live sends.
  await expect.poll(() => state().resyncStatus).toBe("publishing");
  operator.act(next);
  await expectInStepAt(1);
  expect(phones[0]?.shown).toEqual(["The show has not begun.", "", lineOf(1)]);
});

test("phones do not light up at a cue that the operator has only passed in the dark", async () => {
  const [channel] = cloud.targets[0] ?? [];
  cloud.faults.break("command", { delayMs: 100, times: 5 });
  operator.act({ type: "go_live" });
  await expect.poll(() => state().resyncStatus).toBe("publishing");
  operator.act({ type: "blackout" }, next);
  await expect.poll(() => channel?.commands.length).toBe(4);
  // The next command is on its way by then.
  await pause(30);
  // The light comes back at cue 2: one step was made during the blackout and one just before its
  // end. Cue 1 was never meant to be seen.
  operator.act(next, { type: "reactivate" });
  await expectInStepAt(2);
});

// Both rows end at cue 10, the first by a jump to 9 and a step, the second by a direct jump.
// Neither cue 0, where the blackout began, nor cue 9 may appear.
test.each<{ name: string; steps: readonly DodazezevOperatorAction[] }>([
  {
    name: "before and after its end",
    steps: [{ type: "jump", sequence: 9 }, { type: "reactivate" }, next],
  },
  { name: "after its end", steps: [{ type: "reactivate" }, { type: "jump", sequence: 10 }] },
])("phones do not light up at the old cue if the operator leaves it $name", async ({ steps }) => {
  operator.act({ type: "go_live" });
  await expectInStepAt(0);
  operator.act({ type: "blackout" });
  await expectOnPhones("");
  await expect.poll(() => state().resyncStatus).toBe("none");
  const { length } = phones[0]?.shown ?? [];
  // The other commands wait in the queue until the first one is answered.
  cloud.faults.break("command", { delayMs: 100, times: 1 });
  // This command takes the one delay. Hidden names leave the texts equal to `lineOf`, whereas
  // `active: false` would put the speaker's name in front.
  operator.act({ type: "set_hide_character_names", active: true });
  operator.act(...steps);
  await expectInStepAt(10);
  expect(phones[0]?.shown.slice(length)).toEqual([lineOf(10)]);
});

test("a blackout that ended during a resync doesn't come back", async () => {
  cloud.faults.break("command", { delayMs: 30, times: 4 });
  operator.act({ type: "go_live" }, { type: "blackout" }, { type: "reactivate" });
  // Longer than one delayed command but shorter than four in a row, which take 120 ms, so the
  // second blackout comes while the first commands are still being worked off.
  await pause(50);
  operator.act({ type: "blackout" }, { type: "reactivate" });
  await expectInStepAt(0);
  // A late blackout could arrive after the phones were in step once, so the same check is made
  // again.
  await pause(200);
  await expectInStepAt(0);
});

test("phones stay dark if a blackout and a step follow just as they light up", async () => {
  const [channel] = cloud.targets[0] ?? [];
  // This extra phone isn't in `phones`. Its callback makes the operator act at the very moment the
  // first cue appears.
  channel?.openPhone("en", (text) => {
    if (text === lineOf(0)) operator.act({ type: "blackout" }, next);
  });
  operator.act({ type: "go_live" });
  // Dark phones don't tell which cue they are at, so the acknowledged index is checked instead.
  // Polling both values together makes sure that they hold at the same time.
  await expect.poll(() => [state().cloudAckIndex, state().resyncStatus]).toEqual([1, "none"]);
  expect(phones[0]?.shown).toEqual(["The show has not begun.", "", lineOf(0), ""]);
});

test("when a target fails, another one takes over, and its phones get in step", async () => {
  operator.act({ type: "go_live" }, next);
  await expectInStepAt(1);
  // The second target's phones are watched from here on, because the failing command makes the
  // session switch to it.
  phones = [operator.openPhone(1), operator.openPhone(1)];
  cloud.faults.break("command", { status: 503, times: 1 });
  operator.act(next);
  await expectInStepAt(2);
});

test("phones of the first target follow a step back that was made while another one was used", async () => {
  operator.act({ type: "go_live" }, { type: "jump", sequence: 25 });
  await expectInStepAt(25);
  cloud.faults.break("command", { status: 503, times: 1 });
  operator.act(next);
  const [, [second] = []] = cloud.targets;
  await expect.poll(() => second?.state.index, backInStep).toBe(26);
  // The first target doesn't get this jump, so its phones stay behind at cue 25.
  operator.act({ type: "jump", sequence: 13 });
  await expect.poll(() => [second?.state.index, state().resyncStatus], backInStep).toEqual([13, "none"]);
  cloud.faults.break("lease_renewal", { status: 401, times: 1 });
  expect(await operator.session.recover()).toBe(false);
  await operator.connect();
  // `phones` still belong to the first target. A station normally waits for phones that are ahead,
  // here 25 against 13, unless `mayMovePhonesBack` allows it to take them back.
  await expectInStepAt(13);
});

// With the first code the refused step still reaches the phones without help. With the second they
// stay at cue 1 until the operator asks for a resync.
test.each([
  { code: "operator_command_pending", shown: 2, resyncStatus: "none" },
  // A full resync would only darken these phones.
  { code: "content_revision_conflict", shown: 1, resyncStatus: "needed" },
])(
  "the phones stay connected after a command was refused with $code",
  async ({ code, shown, resyncStatus }) => {
    operator.act({ type: "go_live" }, next);
    await expectInStepAt(1);
    cloud.faults.break("command", { status: 409, json: { code }, times: 1 });
    operator.act(next);
    // Without this wait, the next poll could succeed on the state from before the refusal.
    await expect.poll(() => state().status).toBe("offline");
    await expect
      .poll(() => [state().status, state().resyncStatus], backInStep)
      .toEqual(["connected", resyncStatus]);
    await expectOnPhones(lineOf(shown));
    expect(await operator.session.resyncCurrentState()).toBe(true);
    await expectInStepAt(2);
  },
);

test("after a takeover, the station doesn't try to get the phones back", async () => {
  operator.act({ type: "go_live" }, next);
  await expectInStepAt(1);
  cloud.takeOver(firstShowOf(cloud));
  await expect.poll(() => state().status).toBe("replaced");
  const { length } = cloud.requests;
  operator.act(next, { type: "reactivate" });
  expect(await operator.session.recover()).toBe(false);
  // Phones that lag are resynced after about a second, so the pause has to be longer to prove that
  // no request is made.
  await pause(1500);
  expect(cloud.requests).toHaveLength(length);
  expect(operator.session.requiresUnlock()).toBe(true);
  await expectOnPhones("");
});

test("End Show resets the phones, and can be repeated if the connection was lost", async () => {
  operator.act({ type: "go_live" }, next);
  await expectInStepAt(1);
  // Without `times` the fault lasts until `mend`, so it also covers the attempt to connect again.
  cloud.faults.break("command", { status: 503 });
  expect(await operator.session.endShow()).toBe(false);
  expect(operator.session.endStatus()).toEqual({ unconfirmed: true, retryAvailable: true });
  expect(await operator.connect()).toMatchObject({ code: "control_unavailable" });
  await expectOnPhones(lineOf(1));
  cloud.faults.mend("command");
  // Two calls at once must both report success, although there is only one show to end.
  expect(await Promise.all([operator.session.endShow(), operator.session.endShow()])).toEqual([true, true]);
  await expectOnPhones("The show has not begun.");
  expect(operator.session.endStatus()).toEqual({ unconfirmed: false, retryAvailable: false });
  expect(state().status).toBe("disconnected");
  expect(cloud.leases.current(firstShowOf(cloud).scope)).toBeNull();
});

test("an End Show that the phones have confirmed never looks unconfirmed", async () => {
  operator.act({ type: "go_live" });
  await expectInStepAt(0);
  // Stretches the time between the end of the show on the phones and the release of the lease,
  // which is when a wrong status could be seen.
  cloud.faults.break("lease_release", { delayMs: 50 });
  const ended = operator.session.endShow();
  const statuses = new Set<boolean>();
  // Looks at the status at once and then about every 5 ms. The loop ends only when `endShow`
  // resolves to true.
  do statuses.add(operator.session.endStatus().unconfirmed);
  while (!(await Promise.race([ended, pause(5, false)])));
  expect([...statuses]).toEqual([false]);
});

test("the next performance can start although End Show hasn't been answered", async () => {
  operator.act({ type: "go_live" }, next);
  await expectInStepAt(1);
  cloud.faults.break("command", { delayMs: 1000, times: 1 });
  const ended = operator.session.endShow();
  // Gives End Show time to send its command, so that the disconnection finds it waiting for an
  // answer.
  await pause(100);
  await operator.session.disconnect();
  expect(await operator.connect()).toEqual({ ok: true });
  await expectInStepAt(1);
  expect(await operator.session.endShow()).toBe(true);
  // The first attempt reports failure even though a later one has succeeded, and it doesn't change
  // the final status.
  expect(await ended).toBe(false);
  expect(operator.session.endStatus()).toEqual({ unconfirmed: false, retryAvailable: false });
});

test("an intermission continues after the connection was lost", async () => {
  operator.act({ type: "go_live" }, next);
  await expectInStepAt(1);
  const until = Date.now() + 60_000;
  const asked = operator.session.setIntermission(until);
  // The end is known locally before the service has answered.
  expect(operator.session.intermissionEnd()).toBe(until);
  expect(await asked).toBe(true);
  await expectOnPhones("Intermission");
  for (const channel of cloud.targets.flat()) channel.dropStreams();
  await expect.poll(() => state().status).toBe("offline");
  // Without a connection the intermission can't be ended, so the failed call must leave it as it
  // was.
  expect(await operator.session.setIntermission(null)).toBe(false);
  operator.act({ type: "set_hide_character_names", active: false });
  await expect.poll(() => state().resyncStatus, backInStep).toBe("none");
  expect(state().intermissionUntil).toBe(until);
  await expectOnPhones("Intermission");
});

test("an intermission continues at another target", async () => {
  operator.act({ type: "go_live" }, next);
  await expectInStepAt(1);
  phones = [operator.openPhone(1), operator.openPhone(1)];
  const until = Date.now() + 60_000;
  expect(await operator.session.setIntermission(until)).toBe(true);
  cloud.faults.break("command", { status: 503, times: 1 });
  operator.act({ type: "set_hide_character_names", active: true });
  await expectOnPhones("Intermission");
  // Switching targets sets `intermissionUntil` to null, so finding the same end here means that it
  // was sent to the new target as well.
  await expect.poll(() => [state().resyncStatus, state().intermissionUntil]).toEqual(["none", until]);
});

test("the phones of a restarted target get back in step", async () => {
  operator.act({ type: "go_live" }, next);
  await expectInStepAt(1);
  for (const channel of cloud.targets.flat()) channel.forget();
  // The phones already show cue 1, so the check below would prove nothing before the loss has been
  // noticed.
  await expect.poll(() => state().status).toBe("offline");
  await expectInStepAt(1);
});

test("an option whose command was refused reaches the phones later", async () => {
  operator.act({ type: "go_live" }, next);
  await expectInStepAt(1);
  cloud.faults.break("command", { status: 409, json: { code: "operator_command_pending" }, times: 1 });
  operator.act({ type: "set_hide_character_names", active: false });
  await expect.poll(() => state().status).toBe("offline");
  await expectOnPhones(`Gwendolen\n${lineOf(1)}`);
});

test("phones that connect during the show get the operator's options with the cue", async () => {
  await operator.session.disconnect();
  // All of this happens while disconnected, so no single command can carry the option. The phones
  // have to get it together with cue 1, which then appears below the line of cue 0.
  operator.act({ type: "set_show_previous_line", active: true }, { type: "go_live" }, next);
  await operator.connect();
  await expectOnPhones(`${lineOf(0)}\n${lineOf(1)}`);
});

test("phones that are in step before the show start with the operator's options", async () => {
  await operator.session.disconnect();
  operator.act({ type: "reactivate" });
  await operator.connect();
  // This is the second half of the report on what the phones show. Whether a resync is due is only
  // decided once it has arrived.
  await expect.poll(() => state().lastCloudEvent).toBe("show_live");
  expect(state().resyncStatus).toBe("none");
  operator.act({ type: "go_live" });
  await expectInStepAt(0);
});

test.each([
  {
    name: "while the connection is lost",
    breakLine: () => cloud.targets.flat().map((channel) => channel.dropStreams()),
  },
  {
    name: "before the phones have received it",
    // Every command is delayed here, so the 20 ms pause below ends before any of them is answered.
    breakLine: () => cloud.faults.break("command", { delayMs: 50 }),
  },
])("an intermission ends when the operator continues $name", async ({ breakLine }) => {
  operator.act({ type: "go_live" }, next);
  await expectInStepAt(1);
  const until = Date.now() + 60_000;
  expect(await operator.session.setIntermission(until)).toBe(true);
  breakLine();
  operator.act({ type: "set_hide_character_names", active: true });
  // Moves the end by 1 ms to put another intermission command on its way. The result is ignored,
  // because the operator continues before it matters.
  void operator.session.setIntermission(until + 1);
  await pause(20);
  operator.act(next);
  await expectOnPhones(lineOf(2));
  await expect.poll(() => state().resyncStatus, backInStep).toBe("none");
  // An intermission command that was overtaken by the step could still arrive late and cover cue 2
  // again.
  await pause(200);
  await expectOnPhones(lineOf(2));
});
