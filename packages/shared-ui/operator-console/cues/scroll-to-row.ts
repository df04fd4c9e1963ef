/** Scrolls a row to the middle of the list, smoothly unless the operator prefers reduced motion. */
export function scrollToRow(row: Element): void {
  const isStill = matchMedia("(prefers-reduced-motion: reduce)").matches;
  row.scrollIntoView({ behavior: isStill ? "instant" : "smooth", block: "center", inline: "nearest" });
}
