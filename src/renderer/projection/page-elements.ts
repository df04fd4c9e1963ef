/** Returns an element of index.html. */
export function pageElement(id: string): HTMLElement {
  const element = document.getElementById(id);
  if (!element) throw new Error(`Projection renderer is missing element: ${id}`);
  return element;
}

export function pageButton(id: string): HTMLButtonElement {
  return pageElement(id) as HTMLButtonElement;
}

/** Writes the text only if it has changed, because each write costs a layout. */
export function setText(element: HTMLElement, text: string): void {
  if (element.textContent !== text) element.textContent = text;
}

/** Sets the control's accessible name and its tooltip. */
export function setNameAndTooltip(element: HTMLElement, text: string): void {
  element.ariaLabel = text;
  element.title = text;
}
