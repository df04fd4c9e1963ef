import { setTimeout as pause } from "node:timers/promises";
import { afterAll, beforeAll, test, vi } from "vitest";
import { type Dice, diceOf } from "../../../../tests/builders/dice";
import { PracticeOperator } from "../../../../tests/builders/practice-operator";
import { type PracticeCloud, startPracticeCloud } from "../../../../tools/practice-cloud/practice-cloud";
import { createSigningKey } from "../../../../tools/sample-show/signing-key";

const signingKey = createSigningKey();
/** After the line has returned. */
const backInStep = { timeout: 10_000 };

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

type Fault = (cloud: PracticeCloud, dice: Dice) => void;

const FAULTS: readonly Fault[] = [
  ({ faults }) => faults.break("command", { status: 503, times: 2 }),
  ({ faults }) => faults.break("command", { losesReply: true, times: 1 }),
  ({ faults }) => faults.break("command", { delayMs: 150, times: 3 }),
  ({ faults }) =>
    faults.break("command", { status: 409, json: { code: "operator_command_pending" }, times: 1 }),
  ({ faults }) => faults.break("event_stream", { status: 503, times: 1 }),
  dropStreams,
  ({ targets }, dice) => dice(targets.flat()).forget(),
];
const nothing = () => {};
const MOVES: ReadonlySet<string> = new Set(["next", "previous", "jump"]);
const HOUR_MS = 3_600_000;

/** Each evening is another one, and the same in each run. More of them: `EVENINGS=400 npx vitest run any-network`. */
const evenings = Array.from({ length: Number(process.env.EVENINGS ?? 10) }, (_, index) => index + 1);

test.concurrent.for(evenings)(
  "on evening %i, no phone shows what the stage has not shown, and all end in step",
  async (seed, { expect }) => {
    const dice = diceOf(seed);
    const cloud = await startPracticeCloud({ signingKey, targetCount: dice([1, 2, 3]) });
    const operator = new PracticeOperator(cloud);
    const phones = cloud.targets.map((_, target) => operator.openPhone(target));
    const { session } = operator;
    /** Since the last intermission was asked for. */
    let hasGoneOn = true;
    const wanted = () => {
      const isIntermission = !hasGoneOn && session.snapshot().intermissionUntil !== null;
      const onStage = operator.shown.at(-1);
      return isIntermission && onStage !== "" ? "Intermission" : onStage;
    };
    await operator.connect();
    operator.act({ type: "go_live" });
    for (let scene = 0; scene < 3; scene += 1) {
      for (let step = 0; step < 15; step += 1) {
        dice([...FAULTS, nothing, nothing, nothing, nothing, nothing, nothing])(cloud, dice);
        const action = dice(ACTIONS);
        if (action.type === "start_intermission") {
          hasGoneOn = false;
          void session.setIntermission(Date.now() + HOUR_MS);
        } else {
          hasGoneOn ||= MOVES.has(action.type);
          operator.act(action);
        }
        await pause(dice([0, 0, 5, 30, 200]));
      }
      cloud.faults.mend("command");
      cloud.faults.mend("event_stream");
      // Those of other targets do not follow now.
      await expect
        .poll(() => {
          const isFollowed = phones.some(({ shown }) => shown.at(-1) === wanted());
          return [isFollowed, session.snapshot().resyncStatus];
        }, backInStep)
        .toEqual([true, "none"]);
    }
    expect(phones.map((phone) => operator.strangeTextOn(phone)).filter(Boolean)).toEqual([]);
    await session.disconnect();
    await cloud.close();
  },
);
