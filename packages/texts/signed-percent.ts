/** "+4%", "0%", "-6%" */
export function formatSignedPercent(value: number): string {
  return `${value > 0 ? "+" : ""}${value}%`;
}
