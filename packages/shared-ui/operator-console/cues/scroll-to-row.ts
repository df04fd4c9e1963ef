/** Scrolls a row to the middle of the list. If the operator prefers reduced motion, this is never smooth. */
export function scrollToRow(row: Element, { isSmooth = true } = {}): void {
  const isInstant = !isSmooth || matchMedia("(prefers-reduced-motion: reduce)").matches;
  row.scrollIntoView({ behavior: isInstant ? "instant" : "smooth", block: "center", inline: "nearest" });
}
