/** An element of the page's own markup. */
export function byId(id: string): HTMLElement {
  const element = document.getElementById(id);
  if (!element) throw new Error(`Missing controller element: ${id}`);
  return element;
}

export function buttonById(id: string): HTMLButtonElement {
  return byId(id) as HTMLButtonElement;
}

/** Writes only a text that is new, so that an alert is not read out again with every snapshot. */
export function setText(id: string, text: string): void {
  const element = byId(id);
  if (element.textContent !== text) element.textContent = text;
}

/** Writes a text, and hides its element while it has none to say. */
export function setLine(id: string, text: string | null): void {
  setText(id, text ?? "");
  byId(id).hidden = text === null;
}
