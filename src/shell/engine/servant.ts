import type { DevToolsSession } from "./devtools-connection";
import { within } from "./time-limit";

const ORIGIN = "https://servant.invalid";
const PERMISSIONS = ["clipboardReadWrite", "clipboardSanitizedWrite", "wakeLockScreen"];
const LOAD_TIMEOUT_MS = 10_000;

type ServantSession = Pick<DevToolsSession, "call" | "evaluate" | "on" | "send">;

/** A page that is never shown. It opens the windows, and does for the shell what only a page can. */
export class Servant {
  readonly #session: ServantSession;
  /** Resolves when the page is at the address that has the permissions. Null until a script needs them. */
  #ready: Promise<unknown> | null = null;
  /** Settles when no window is being opened. */
  #opened: Promise<unknown> = Promise.resolve();
  /** Its process may die like any other, and without it no lost window could come back. */
  #revived: Promise<unknown> = Promise.resolve();

  constructor(session: ServantSession, onLost: () => void) {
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

  /**
   * Without an opener the new page gets a process of its own: if one hangs, the others go on. Waits while the servant
   * navigates, because navigating aborts the scripts that run in a page.
   */
  async openWindow(timeoutMs: number): Promise<void> {
    const navigated = this.#ready?.catch(() => undefined);
    const opening = Promise.all([this.#revived, navigated]).then(() =>
      this.#session.evaluate("void window.open('about:blank', '_blank', 'popup,noopener')", {
        userGesture: true,
        timeoutMs,
      }),
    );
    this.#opened = opening.catch(() => undefined);
    await opening;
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
  async #evaluate(script: string): Promise<unknown> {
    const evaluate = () => this.#session.evaluate(script, { userGesture: true });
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
    const opened = this.#opened;
    await Promise.all([
      session.call("Browser.grantPermissions", { origin: ORIGIN, permissions: PERMISSIONS }),
      session.call("Emulation.setFocusEmulationEnabled", { enabled: true }),
      session.call("Fetch.enable", { patterns: [{ urlPattern: "*" }] }),
      session.call("Page.enable"),
    ]);
    await opened;
    const loaded = new Promise((resolve) => session.on("Page.loadEventFired", resolve));
    const navigated = session.call("Page.navigate", { url: `${ORIGIN}/` });
    await within(LOAD_TIMEOUT_MS, "load the servant page", Promise.all([loaded, navigated]));
  }
}
