/** One line of the benchmark's report. */
export type BenchRow = {
  readonly figure: string;
  readonly measured: string;
  readonly aim: string;
  /** Null where there is nothing to meet: the figure is only for comparison. */
  readonly met: boolean | null;
};

export function compared(figure: string, measured: string): BenchRow {
  return { figure, measured, aim: "for comparison", met: null };
}
