/** An element of the page's own markup. */
export function pageElement(id: string): HTMLElement {
  const element = document.getElementById(id);
  if (!element) throw new Error(`Projection renderer is missing element: ${id}`);
  return element;
}

export function pageButton(id: string): HTMLButtonElement {
  return pageElement(id) as HTMLButtonElement;
}

/** Writes only a text that is new: each write costs a layout. */
export function setText(element: HTMLElement, text: string): void {
  if (element.textContent !== text) element.textContent = text;
}

/** Names a control for assistive technology and in its tooltip. */
export function setNameAndTooltip(element: HTMLElement, text: string): void {
  element.ariaLabel = text;
  element.title = text;
}
