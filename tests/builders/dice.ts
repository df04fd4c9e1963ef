export type Dice = <Side>(sides: readonly Side[]) => Side;

/** Random choices that are the same for each seed, so that a failed test can be repeated. */
export function diceOf(seed: number): Dice {
  let state = seed;
  return (sides) => {
    state = (Math.imul(state, 1_103_515_245) + 12_345) & 0x7fffffff;
    return sides[Math.floor((state / 0x80000000) * sides.length)] as (typeof sides)[number];
  };
}
