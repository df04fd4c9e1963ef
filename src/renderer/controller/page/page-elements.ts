/** Returns an element of index.html. */
export function byId(id: string): HTMLElement {
  const element = document.getElementById(id);
  if (!element) throw new Error(`Missing controller element: ${id}`);
  return element;
}

export function buttonById(id: string): HTMLButtonElement {
  return byId(id) as HTMLButtonElement;
}

/** Writes the text only if it has changed, so that an alert isn't read out again with every snapshot. */
export function setText(id: string, text: string): void {
  const element = byId(id);
  if (element.textContent !== text) element.textContent = text;
}

/** Writes the text, or hides the element if there is none. */
export function setLine(id: string, text: string | null): void {
  setText(id, text ?? "");
  byId(id).hidden = text === null;
}
