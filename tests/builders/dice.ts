export type Dice = <Side>(sides: readonly Side[]) => Side;

/** Falls the same way each time, so that an evening can be played again. */
export function diceOf(seed: number): Dice {
  let state = seed;
  return (sides) => {
    state = (Math.imul(state, 1_103_515_245) + 12_345) & 0x7fffffff;
    return sides[Math.floor((state / 0x80000000) * sides.length)] as (typeof sides)[number];
  };
}
