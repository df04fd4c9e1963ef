import type { DevToolsSession } from "./devtools-connection";
import { within } from "./time-limit";

const ORIGIN = "https://utility-page.invalid";
const PERMISSIONS = ["clipboardReadWrite", "clipboardSanitizedWrite", "wakeLockScreen"];
const LOAD_TIMEOUT_MS = 10_000;

type UtilityPageSession = Pick<DevToolsSession, "call" | "evaluate" | "on" | "send">;

/**
 * A page that is never shown. It opens new windows and runs scripts that need a page, for example to use the
 * clipboard.
 */
export class UtilityPage {
  readonly #session: UtilityPageSession;
  /** Resolves when the page has loaded the address that has the permissions. Null until a script needs them. */
  #ready: Promise<unknown> | null = null;
  /** Settles when no window is being opened. */
  #opened: Promise<unknown> = Promise.resolve();
  /** Settles when the page has been reloaded after a crash. Without this page, no lost window could be replaced. */
  #revived: Promise<unknown> = Promise.resolve();

  constructor(session: UtilityPageSession, onLost: () => void) {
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
   * Opens a window. It has no opener, so that it gets its own process and can't be blocked by another page. Waits
   * while the utility page navigates, because that would abort the script.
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

  /** Resolves immediately unless the computer is overloaded, because nothing runs in this page for long. */
  async answer(): Promise<void> {
    await this.#session.call("Runtime.evaluate", { expression: "1" });
  }

  /** Runs a script with permission to use the clipboard and the wake lock. */
  async run(script: string): Promise<unknown> {
    await this.#revived;
    // A failure isn't cached. Otherwise one slow moment would disable the clipboard until the next start.
    this.#ready ??= this.#loadPermittedAddress().catch((error: unknown) => {
      this.#ready = null;
      throw error;
    });
    await this.#ready;
    return this.#evaluate(script);
  }

  /** Runs the script, and a second time if the page crashed during the first attempt. */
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

  /** Loads an address, because permissions are granted to addresses. */
  async #loadPermittedAddress(): Promise<void> {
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
    await within(LOAD_TIMEOUT_MS, "load the utility page", Promise.all([loaded, navigated]));
  }
}
