/** Scrolls a row to the middle of the list. It glides there, unless the operator prefers reduced motion. */
export function scrollToRow(row: Element, { glides = true } = {}): void {
  const isStill = !glides || matchMedia("(prefers-reduced-motion: reduce)").matches;
  row.scrollIntoView({ behavior: isStill ? "instant" : "smooth", block: "center", inline: "nearest" });
}
