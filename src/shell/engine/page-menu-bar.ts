import type { AttachedPage } from "./browser";
import type { DevToolsSession } from "./devtools-connection";
import { type DrawnMenu, MENU_BINDING, MENU_WORLD, menuBarScript, showMenusScript } from "./menu-bar-script";

/** Menu bar that the shell adds to a page, out of reach of the page's scripts and content security policy. */
export class PageMenuBar {
  readonly #onCommand: (command: number) => void;
  #session: DevToolsSession | null = null;
  #context: number | null = null;
  #menus: string | null = null;

  constructor(onCommand: (command: number) => void) {
    this.#onCommand = onCommand;
  }

  async connect({ session, targetId }: AttachedPage): Promise<void> {
    this.#session = session;
    session.on("Runtime.executionContextCreated", ({ context: { id, name, auxData } }) => {
      if (name !== MENU_WORLD || auxData.frameId !== targetId) return;
      this.#context = id;
      this.#draw();
    });
    session.on("Runtime.bindingCalled", ({ name, payload }) => {
      if (name === MENU_BINDING) this.#onCommand(Number(payload));
    });
    await Promise.all([
      session.call("Runtime.addBinding", { name: MENU_BINDING, executionContextName: MENU_WORLD }),
      session.call("Page.addScriptToEvaluateOnNewDocument", {
        source: menuBarScript(),
        worldName: MENU_WORLD,
      }),
    ]);
  }

  show(menus: readonly DrawnMenu[], isAlwaysShown: boolean): void {
    this.#menus = showMenusScript(menus, isAlwaysShown);
    this.#draw();
  }

  #draw(): void {
    if (this.#context === null || this.#menus === null) return;
    this.#session?.send("Runtime.evaluate", { contextId: this.#context, expression: this.#menus });
  }
}
