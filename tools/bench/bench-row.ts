/** One line of the benchmark's report. */
export type BenchRow = {
  readonly figure: string;
  readonly measured: string;
  readonly aim: string;
  /** Null where there is nothing to meet: the figure is only for comparison. */
  readonly met: boolean | null;
};
