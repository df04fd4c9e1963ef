/*
 * Offers fixed text colours and a custom chooser, and sends the choice as a quick action.
 * Snapshots come back through `show`, which updates the swatch, the chooser and the checked item.
 * While a custom colour waits to be sent, the swatch previews it and snapshots don't overwrite it.
 */
import type { ProjectionOutputSnapshot } from "../../common/contract/projection-snapshot";
import { PROJECTION_TEXT_COLORS } from "../../common/texts/projection-toolbar-copy";
import type { DrawnSnapshot } from "./drawn-snapshot";
import { pageElement } from "./page-elements";
import type { ToolbarMenus } from "./toolbar-menus";
import type { WindowRequests } from "./window-requests";

/** The colour chooser reports each colour that the pointer passes over, so wait until the pointer rests. */
const CUSTOM_COLOR_DELAY_MS = 120;

export class TextColorMenu {
  readonly #drawn: DrawnSnapshot;
  readonly #requests: WindowRequests;
  readonly #currentSwatch = pageElement("text-color-swatch");
  readonly #chooser = pageElement("text-color-custom") as HTMLInputElement;
  readonly #items: readonly HTMLElement[];
  /**
   * Null when no custom colour is waiting. It is set and cleared together with the timer.
   */
  #pendingCustomColor: string | null = null;
  #customColorTimer: ReturnType<typeof setTimeout> | null = null;

  constructor(drawn: DrawnSnapshot, requests: WindowRequests, menus: ToolbarMenus) {
    this.#drawn = drawn;
    this.#requests = requests;
    this.#items = PROJECTION_TEXT_COLORS.map(({ id, value }) => {
      const item = colorItem(id, value);
      item.addEventListener("click", () => {
        requests.queueQuickAction({ type: "set_text_color", color: value });
        menus.closeTextColor();
      });
      return item;
    });
    // Goes before the menu's existing content, so the custom chooser isn't replaced.
    pageElement("text-color-menu").prepend(...this.#items);
    this.#chooser.addEventListener("input", () => this.#applyCustomColorSoon());
    this.#chooser.addEventListener("change", () => {
      // The final colour takes the same path, so it replaces a waiting one and isn't sent twice.
      this.#applyCustomColorSoon();
      menus.closeTextColor();
    });
  }

  show({ quickControls }: ProjectionOutputSnapshot): void {
    const textColor = quickControls.textColor.toLowerCase();
    if (this.#pendingCustomColor === null) {
      this.#currentSwatch.style.backgroundColor = textColor;
      // A focused chooser may be in use, so its value is left alone.
      if (document.activeElement !== this.#chooser) this.#chooser.value = textColor;
    }
    // `textColor` is in lower case, so the values of the fixed colours have to be as well. With a
    // custom colour that matches none, no item is checked.
    for (const item of this.#items) item.ariaChecked = String(item.dataset.color === textColor);
  }

  #applyCustomColorSoon(): void {
    this.#pendingCustomColor = this.#chooser.value;
    this.#currentSwatch.style.backgroundColor = this.#chooser.value;
    // A running timer isn't restarted; later input only replaces the waiting colour. Input at 0,
    // 50 and 100 ms sends one request at 120 ms, with the colour from 100 ms.
    this.#customColorTimer ??= setTimeout(() => {
      const color = this.#pendingCustomColor?.toLowerCase();
      this.#customColorTimer = null;
      this.#pendingCustomColor = null;
      // Nothing is sent if the pointer ended on the colour that the latest snapshot already has.
      if (color && color !== this.#drawn.latestSnapshot?.quickControls.textColor.toLowerCase()) {
        this.#requests.queueQuickAction({ type: "set_text_color", color });
      }
    }, CUSTOM_COLOR_DELAY_MS);
  }
}

function colorItem(label: string, color: string): HTMLElement {
  const item = document.createElement("button");
  item.type = "button";
  item.role = "menuitemradio";
  item.dataset.color = color;
  const swatch = document.createElement("span");
  swatch.className = "projection-color-swatch";
  swatch.style.backgroundColor = color;
  const name = document.createElement("span");
  // The name stays empty here. `labelToolbar` finds it by this attribute and writes it in the
  // current language.
  name.dataset.colorLabel = label;
  item.append(swatch, name);
  return item;
}
