/** ms. Leaves a screen reader enough time to fetch the text on a slow computer. */
const LIFETIME_MS = 3000;

/**
 * Lets a screen reader say this text once. The text doesn't stay on the page, because a live region is read again each
 * time it reappears, for example when a dialog closes.
 */
export function announce(text: string): void {
  const line = document.createElement("p");
  line.textContent = text;
  announcements().append(line);
  setTimeout(() => line.remove(), LIFETIME_MS);
}

function announcements(): HTMLElement {
  const existing = document.getElementById("announcements");
  if (existing) return existing;
  const region = document.createElement("div");
  region.id = "announcements";
  region.className = "lnq-operator-spoken";
  region.ariaLive = "polite";
  document.body.append(region);
  return region;
}
