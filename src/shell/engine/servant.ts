import type { DevToolsSession } from "./devtools-connection";

const ORIGIN = "https://servant.invalid";
const PERMISSIONS = ["clipboardReadWrite", "clipboardSanitizedWrite", "wakeLockScreen"];

/** A page that is never shown. It opens the windows, and does for the shell what only a page can. */
export class Servant {
  readonly #session: DevToolsSession;
  #ready: Promise<unknown> | null = null;
  /** Its process may die like any other, and without it no lost window could come back. */
  #revived: Promise<unknown> = Promise.resolve();

  constructor(session: DevToolsSession, onLost: () => void) {
    this.#session = session;
    session.on("Target.targetCrashed", () => {
      this.#revived = session.call("Page.reload").catch(() => undefined);
      onLost();
    });
    session.on("Fetch.requestPaused", ({ requestId, request }) => {
      const responseCode = request.url === `${ORIGIN}/` ? 200 : 404;
      session.send("Fetch.fulfillRequest", { requestId, responseCode });
    });
  }

  /** Without an opener the new page gets a process of its own: if one hangs, the others go on. */
  async openWindow(timeoutMs: number): Promise<void> {
    await this.#evaluate("void window.open('about:blank', '_blank', 'popup,noopener')", timeoutMs);
  }

  /** At once, unless the computer has too much to do: nothing runs here for long. */
  async answer(): Promise<void> {
    await this.#session.call("Runtime.evaluate", { expression: "1" });
  }

  /** Runs a script where clipboard and wake lock are allowed. */
  async run(script: string): Promise<unknown> {
    await this.#revived;
    // A failure is not remembered, or one slow moment would take the clipboard away until the next start.
    this.#ready ??= this.#goWherePermitted().catch((error: unknown) => {
      this.#ready = null;
      throw error;
    });
    await this.#ready;
    return this.#evaluate(script);
  }

  /** Once more when the page died under the first attempt. */
  async #evaluate(script: string, timeoutMs?: number): Promise<unknown> {
    const evaluate = () => this.#session.evaluate(script, { userGesture: true, timeoutMs });
    const revived = this.#revived;
    await revived;
    return evaluate().catch(async (error: unknown) => {
      if (this.#revived === revived) throw error;
      await this.#revived;
      return evaluate();
    });
  }

  /** Permissions belong to an address, so the page needs one. */
  async #goWherePermitted(): Promise<void> {
    const session = this.#session;
    await Promise.all([
      session.call("Browser.grantPermissions", { origin: ORIGIN, permissions: PERMISSIONS }),
      session.call("Emulation.setFocusEmulationEnabled", { enabled: true }),
      session.call("Fetch.enable", { patterns: [{ urlPattern: "*" }] }),
      session.call("Page.enable"),
    ]);
    const loaded = new Promise((resolve) => session.on("Page.loadEventFired", resolve));
    await Promise.all([loaded, session.call("Page.navigate", { url: `${ORIGIN}/` })]);
  }
}
