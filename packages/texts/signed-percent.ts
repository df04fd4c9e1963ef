/** Returns for example "+4%", "0%" or "-6%". */
export function formatSignedPercent(value: number): string {
  return `${value > 0 ? "+" : ""}${value}%`;
}
