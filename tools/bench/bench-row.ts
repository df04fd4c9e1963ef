/** One line of the benchmark's report. */
export type BenchRow = {
  readonly figure: string;
  readonly measured: string;
  readonly aim: string;
  /** Null if the figure has no aim and is only for comparison. */
  readonly met: boolean | null;
};

export function compared(figure: string, measured: string): BenchRow {
  return { figure, measured, aim: "for comparison", met: null };
}

/** For frequent operations, whose rare slow cases matter too: 99 % of them must take less than the aim. */
export function mostlyBelow(figure: string, timesMs: readonly number[], aimMs: number): BenchRow {
  const mostMs = quantile(timesMs, 0.99);
  return {
    figure,
    measured: `${median(timesMs).toFixed(3)} ms, 99 %: ${mostMs.toFixed(3)} ms`,
    aim: `99 % below ${aimMs} ms`,
    met: mostMs < aimMs,
  };
}

export function median(values: readonly number[]): number {
  return quantile(values, 0.5);
}

function quantile(values: readonly number[], share: number): number {
  return values.toSorted((a, b) => a - b)[Math.floor(values.length * share)] ?? Number.NaN;
}
