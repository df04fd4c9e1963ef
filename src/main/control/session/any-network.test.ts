/*
 * Plays random evenings against a practice cloud: an operator steps through a show while faults
 * hit the network, the clock and the lease. Each evening has its own cloud, operator and phones,
 * so evenings can run concurrently. Its number seeds the dice that pick actions, faults and
 * pauses, which repeats the choices but not the exact timing. After each of three scenes the
 * faults are mended, and a phone must catch up with the stage. At the end, no phone may have shown
 * unexpected text.
 */
import { setTimeout as pause } from "node:timers/promises";
import { afterAll, beforeAll, test, vi } from "vitest";
import { type Dice, diceOf } from "../../../../tests/builders/dice";
import { PracticeOperator } from "../../../../tests/builders/practice-operator";
import { firstShowOf } from "../../../../tests/builders/practice-station";
import { strangeAnswer } from "../../../../tests/builders/strange-answer";
import { type PracticeCloud, startPracticeCloud } from "../../../../tools/practice-cloud/practice-cloud";
import { createSigningKey } from "../../../../tools/sample-show/signing-key";

const signingKey = createSigningKey();
/** Long enough for a lost connection to be opened again. */
const backInStep = { timeout: 10_000 };

// The spy is shared by all concurrent evenings. Restoring it after a single evening would bring
// the warnings back for those still running.
beforeAll(() => {
  vi.spyOn(console, "warn").mockReturnValue();
});
afterAll(() => {
  vi.restoreAllMocks();
});

const ACTIONS = [
  { type: "next" },
  { type: "next" },
  { type: "next" },
  { type: "previous" },
  { type: "toggle_blackout" },
  { type: "jump", sequence: 7 },
  { type: "jump", sequence: 30 },
  { type: "set_hide_character_names", active: true },
  { type: "set_hide_character_names", active: false },
  { type: "start_intermission" },
] as const;

const dropStreams = ({ targets }: PracticeCloud) => {
  for (const channel of targets.flat()) channel.dropStreams();
};

interface Evening {
  readonly cloud: PracticeCloud;
  readonly operator: PracticeOperator;
  readonly dice: Dice;
  /** How far the operator's clock is ahead of the service's. */
  clockLeadMs: number;
}

/** Faults of the network and the clock, and takeovers by other operators. One may happen at any time. */
const FAULTS: readonly ((evening: Evening) => unknown)[] = [
  ({ cloud }) => cloud.faults.break("command", { status: 503, times: 2 }),
  ({ cloud }) => cloud.faults.break("command", { losesReply: true, times: 1 }),
  ({ cloud }) => cloud.faults.break("command", { delayMs: 150, times: 3 }),
  ({ cloud }) =>
    cloud.faults.break("command", { status: 409, json: { code: "operator_command_pending" }, times: 1 }),
  ({ cloud, dice }) =>
    cloud.faults.break("command", {
      status: dice([429, 503]),
      allowedPerSecond: 7,
      retryAfter: dice([0, 1]),
    }),
  ({ cloud }) => cloud.faults.break("event_stream", { status: 503, times: 1 }),
  ({ cloud, dice }) =>
    cloud.faults.break(dice(["lease_activation", "command", "event_stream"]), strangeAnswer(dice)),
  ({ cloud }) => dropStreams(cloud),
  ({ cloud, dice }) => dice(cloud.targets.flat()).forget(),
  ({ cloud, dice }) => {
    // Targets broken earlier are mended first, so with two or three targets this fault leaves
    // another one to switch to.
    cloud.targets.forEach((_, target) => void cloud.mendTarget(target));
    const target = dice(cloud.targets.map((_, index) => index));
    cloud.breakTarget(target, dice([{ status: 503 }, { status: 500 }, { neverReplies: true }]));
  },
  ({ cloud }) => cloud.takeOver(firstShowOf(cloud)),
  ({ cloud, operator }) => {
    // A 401 can count as an invalid credential, whereas the 503 of the next fault stays transient,
    // so recovery is tried against both kinds of failure.
    cloud.faults.break("lease_renewal", { status: 401, times: 1 });
    void operator.session.recover();
  },
  ({ cloud, operator }) => {
    cloud.faults.break("lease_renewal", { status: 503, times: 1 });
    void operator.session.recover();
  },
  ({ operator }) => operator.connect(),
  (evening) => {
    // In minutes: -60 puts the operator an hour behind the service. `now` reads the lead at each
    // call, so the clock jumps in the middle of the show.
    evening.clockLeadMs = evening.dice([-60, -20, 0, 60]) * 60_000;
  },
];
/**
 * Actions after which the phones should leave an intermission. Toggling the blackout or the names
 * doesn't end it.
 */
const MOVES: ReadonlySet<string> = new Set(["next", "previous", "jump"]);
const HOUR_MS = 3_600_000;

/** Seeds of the random evenings. For more of them: `EVENINGS=400 npx vitest run any-network`. */
const evenings = Array.from({ length: Number(process.env.EVENINGS ?? 10) }, (_, index) => index + 1);

test.concurrent.for(evenings)(
  "on evening %i, no phone shows what the stage has not shown, and all end in step",
  async (seed, { expect }) => {
    const dice = diceOf(seed);
    const cloud = await startPracticeCloud({ signingKey, targetCount: dice([1, 2, 3]) });
    const operator: PracticeOperator = new PracticeOperator(cloud, {
      // `evening` is declared below, so this would throw if it were called while the operator is
      // being constructed.
      now: () => Date.now() + evening.clockLeadMs,
      // Leaves out the lead, so a jump of the clock doesn't look like elapsed time.
      uptime: () => Date.now(),
    });
    const evening: Evening = { cloud, operator, dice, clockLeadMs: 0 };
    const phones = cloud.targets.map((_, target) => operator.openPhone(target));
    const { session } = operator;
    /** The operator has moved to another cue since the last intermission began. */
    let hasGoneOn = true;
    // The text that phones in step show last. After a move, the stage's text is wanted again, even
    // if the session still reports an end of the intermission.
    const wanted = () => {
      const isIntermission = !hasGoneOn && session.snapshot().intermissionUntil !== null;
      const onStage = operator.shown.at(-1);
      return isIntermission && onStage !== "" ? "Intermission" : onStage;
    };
    await operator.connect();
    operator.act({ type: "go_live" });
    for (let scene = 0; scene < 3; scene += 1) {
      for (let step = 0; step < 15; step += 1) {
        // About 5 of the 15 steps in a scene bring a fault. It isn't awaited, so the next action
        // can run into it.
        if (dice([true, false, false])) void dice(FAULTS)(evening);
        const action = dice(ACTIONS);
        if (action.type === "start_intermission") {
          hasGoneOn = false;
          // The end is given on the operator's clock, lead included, because the operator was
          // built with that clock.
          void session.setIntermission(Date.now() + evening.clockLeadMs + HOUR_MS);
        } else {
          hasGoneOn ||= MOVES.has(action.type);
          operator.act(action);
        }
        // With 0 ms, actions pile up before earlier replies arrive. 200 ms outlasts the 150 ms
        // delay of the slow command fault.
        await pause(dice([0, 0, 5, 30, 200]));
      }
      // The clock's lead is not reset, so the phones have to catch up even while the operator's
      // clock is wrong.
      cloud.faults.mendAll();
      cloud.targets.forEach((_, target) => void cloud.mendTarget(target));
      // Only the phones of the target in use follow.
      await expect
        .poll(async () => {
          // After a takeover, the operator only has to enter the password.
          if (session.requiresUnlock()) await operator.connect();
          const isFollowed = phones.some(({ shown }) => shown.at(-1) === wanted());
          return [isFollowed, session.snapshot().resyncStatus];
        }, backInStep)
        .toEqual([true, "none"]);
    }
    // One phone in step satisfies the poll above, but this check covers the phones of every
    // target.
    expect(phones.map((phone) => operator.unexpectedTextOn(phone)).filter(Boolean)).toEqual([]);
    await session.disconnect();
    await cloud.close();
  },
);
