import { setTimeout as pause } from "node:timers/promises";
import { afterAll, beforeAll, test, vi } from "vitest";
import { diceOf } from "../../../../tests/builders/dice";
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
] as const;

const dropStreams = ({ targets }: PracticeCloud) => {
  for (const channel of targets.flat()) channel.dropStreams();
};

const FAULTS: readonly ((cloud: PracticeCloud) => void)[] = [
  ({ faults }) => faults.break("command", { status: 503, times: 2 }),
  ({ faults }) => faults.break("command", { losesReply: true, times: 1 }),
  ({ faults }) => faults.break("command", { delayMs: 150, times: 3 }),
  ({ faults }) =>
    faults.break("command", { status: 409, json: { code: "operator_command_pending" }, times: 1 }),
  ({ faults }) => faults.break("event_stream", { status: 503, times: 1 }),
  dropStreams,
];
const nothing = () => {};

/** Each evening is another one, and the same in each run. More of them: `EVENINGS=400 npx vitest run any-network`. */
const evenings = Array.from({ length: Number(process.env.EVENINGS ?? 10) }, (_, index) => index + 1);

test.concurrent.for(evenings)(
  "on evening %i, no phone shows what the stage has not shown, and all end in step",
  async (seed, { expect }) => {
    const dice = diceOf(seed);
    const cloud = await startPracticeCloud({ signingKey, targetCount: 1 });
    const operator = new PracticeOperator(cloud);
    const phone = operator.openPhone();
    await operator.connect();
    operator.act({ type: "go_live" });
    for (let step = 0; step < 50; step += 1) {
      dice([...FAULTS, nothing, nothing, nothing, nothing, nothing, nothing])(cloud);
      operator.act(dice(ACTIONS));
      await pause(dice([0, 0, 5, 30, 200]));
    }
    cloud.faults.mend("command");
    cloud.faults.mend("event_stream");

    await expect
      .poll(() => [phone.shown.at(-1), operator.session.snapshot().resyncStatus], backInStep)
      .toEqual([operator.shown.at(-1), "none"]);
    expect(operator.strangeTextOn(phone)).toBeUndefined();
    await operator.session.disconnect();
    await cloud.close();
  },
);
