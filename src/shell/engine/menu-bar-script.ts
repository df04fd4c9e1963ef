/** Null stands for a separator. */
export type DrawnItem = { readonly command: number; readonly label: string; readonly keys: string } | null;

export interface DrawnMenu {
  readonly label: string;
  readonly items: readonly DrawnItem[];
}

/** Isolated world of the menu bar's scripts, out of reach of the page's scripts and content security policy. */
export const MENU_WORLD = "lanternquill-menu";
export const MENU_BINDING = "__lanternquillMenuCommand";

export function menuBarScript(): string {
  return `(${prepareMenuBar})(${JSON.stringify(MENU_BINDING)}, ${JSON.stringify(STYLE)});`;
}

export function showMenusScript(menus: readonly DrawnMenu[], isAlwaysShown: boolean): string {
  return `globalThis.showMenus?.(${JSON.stringify(menus)}, ${isAlwaysShown})`;
}

const STYLE = `
  :host { all: initial; }
  nav {
    position: fixed; inset: 0 0 auto 0; z-index: 2147483647; height: 28px; box-sizing: border-box;
    display: flex; padding: 0 4px; gap: 2px; align-items: center; user-select: none; cursor: default;
    font: 13px/1.4 system-ui, sans-serif; color: #d5d9df; background: #15181d; border-bottom: 1px solid #262b33;
  }
  nav:lang(ar) { font-family: "Noto Sans Arabic", system-ui, sans-serif; }
  nav[hidden] { display: none; }
  .spoken { position: fixed; width: 1px; height: 1px; overflow: hidden; clip-path: inset(50%); }
  .menu { position: relative; }
  .label { padding: 3px 9px; border-radius: 5px; }
  .label:hover, .menu.open .label { background: #2b313b; color: #fff; }
  .items {
    position: absolute; top: 26px; inset-inline-start: 0; display: none; min-width: 200px; padding: 5px;
    background: #1b1f26; border: 1px solid #343b46; border-radius: 8px; box-shadow: 0 10px 28px #000a;
  }
  .menu.open .items { display: block; }
  .item { display: flex; justify-content: space-between; gap: 32px; padding: 5px 10px; border-radius: 5px;
    white-space: nowrap; }
  .item.active { background: #3763c9; color: #fff; }
  .keys { opacity: 0.6; }
  hr { margin: 5px 8px; border: 0; border-top: 1px solid #343b46; }
`;

/** Sent to the page as source text, so it can't use anything outside of this function. */
function prepareMenuBar(binding: string, style: string): void {
  const HEIGHT = "28px";
  const scope = globalThis as unknown as Record<string, unknown>;
  const call = scope[binding] as (text: string) => void;
  if (globalThis.top !== globalThis.self) return;

  let menus: readonly DrawnMenu[] = [];
  let isAlwaysShown = false;
  let openMenu = -1;
  let activeItem = -1;
  const host = document.createElement("window-menu-bar");
  const root = host.attachShadow({ mode: "closed" });
  const sheet = new CSSStyleSheet();
  sheet.replaceSync(style);
  root.adoptedStyleSheets = [sheet];
  const bar = document.createElement("nav");
  bar.setAttribute("role", "menubar");
  // The page may be visible before its menus arrive.
  bar.hidden = true;
  // Announces the selected item to screen readers, because the focus stays in the page.
  const spoken = document.createElement("div");
  spoken.className = "spoken";
  spoken.setAttribute("aria-live", "assertive");
  root.append(bar, spoken);

  const element = (kind: string, className: string, text = "") => {
    const created = document.createElement(kind);
    created.className = className;
    created.textContent = text;
    return created;
  };
  const open = (menu: number, item = -1) => {
    openMenu = menu;
    activeItem = item;
    draw();
  };
  const choose = (item: DrawnItem | undefined) => {
    open(-1);
    if (item) call(String(item.command));
  };
  const draw = () => {
    bar.hidden = !isAlwaysShown && openMenu === -1;
    spoken.textContent = menus[openMenu]?.items[activeItem]?.label ?? "";
    bar.replaceChildren(
      ...menus.map((menu, menuIndex) => {
        const box = element("div", menuIndex === openMenu ? "menu open" : "menu");
        const label = element("div", "label", menu.label);
        label.setAttribute("role", "menuitem");
        label.addEventListener("mousedown", () => open(openMenu === menuIndex ? -1 : menuIndex));
        label.addEventListener("mouseenter", () => {
          if (openMenu !== -1 && openMenu !== menuIndex) open(menuIndex);
        });
        const items = element("div", "items");
        items.setAttribute("role", "menu");
        for (const [itemIndex, item] of menu.items.entries()) {
          if (!item) {
            items.append(document.createElement("hr"));
            continue;
          }
          const line = element(
            "div",
            itemIndex === activeItem && menuIndex === openMenu ? "item active" : "item",
          );
          line.setAttribute("role", "menuitem");
          line.append(element("span", "", item.label), element("span", "keys", item.keys));
          line.addEventListener("mousemove", () => {
            if (activeItem !== itemIndex) open(menuIndex, itemIndex);
          });
          line.addEventListener("mouseup", () => choose(item));
          items.append(line);
        }
        box.append(label, items);
        return box;
      }),
    );
  };
  // Keeps the focus in the operator's text field, so that Copy and Paste work there.
  bar.addEventListener("mousedown", (event) => event.preventDefault());
  addEventListener("mousedown", (event) => event.target !== host && openMenu !== -1 && open(-1), true);
  addEventListener("blur", () => openMenu !== -1 && open(-1));

  const step = (by: number) => {
    const items = menus[openMenu]?.items ?? [];
    for (let turn = 0, item = activeItem; turn < items.length; turn += 1) {
      item = (item + by + items.length) % items.length;
      if (items[item]) return open(openMenu, item);
    }
  };
  const turnTo = (menu: number) => {
    open((menu + menus.length) % menus.length);
    step(1);
  };
  /** Direction of the menu to the right, which depends on the page's writing direction. */
  const toTheRight = () => (getComputedStyle(bar).direction === "rtl" ? -1 : 1);
  const keys: Readonly<Record<string, () => void>> = {
    ArrowDown: () => step(1),
    ArrowUp: () => step(activeItem === -1 ? 0 : -1),
    ArrowRight: () => turnTo(openMenu + toTheRight()),
    ArrowLeft: () => turnTo(openMenu - toTheRight()),
    Enter: () => choose(menus[openMenu]?.items[activeItem]),
    Escape: () => open(-1),
    F10: () => open(-1),
  };
  addEventListener(
    "keydown",
    (event) => {
      // Alt alone opens no menu, because it is easily pressed by accident, and the next key is meant for the show.
      const isPlain = !event.shiftKey && !event.ctrlKey && !event.altKey && !event.metaKey;
      const isOpening = event.key === "F10" && isPlain && openMenu === -1 && menus.length > 0;
      if (!isOpening && openMenu === -1) return;
      const act = isOpening ? () => turnTo(0) : keys[event.key];
      if (act) {
        event.preventDefault();
        event.stopImmediatePropagation();
        act();
      } else if (!/^(Alt|AltGraph|Control|Meta|Shift)$/.test(event.key)) {
        // Other keys close the menu and keep their function in the page.
        open(-1);
      }
    },
    true,
  );

  const place = () => {
    const page = document.documentElement;
    if (!page) return;
    if (!host.isConnected) page.append(host);
    page.style.setProperty("--window-menu-height", isAlwaysShown && menus.length > 0 ? HEIGHT : "0px");
  };
  new MutationObserver(place).observe(document, { childList: true });
  scope.showMenus = (newMenus: readonly DrawnMenu[], isShown: boolean) => {
    menus = newMenus;
    isAlwaysShown = isShown && menus.length > 0;
    open(-1);
    place();
  };
}
