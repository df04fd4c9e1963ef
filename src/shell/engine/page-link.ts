import type { AttachedPage } from "./browser";
import type { DevToolsSession } from "./devtools-connection";
import { type PageMessage, PageMessageSchema, RECEIVER_MARK, type ShellMessage } from "./page-script";

export const PAGE_BINDING = "__lanternquillBinding";

interface LinkListeners {
  /** `answer` reaches the document that the message came from, not one that has taken its place. */
  readonly onMessage: (message: PageMessage, answer: (message: ShellMessage) => void) => void;
  /** A new document can take messages. What is sent here arrives first. */
  readonly onDocument: () => void;
}

/** Carries messages between the main process and the document that the page shows at the time. */
export class PageLink {
  readonly #listeners: LinkListeners;
  #session: DevToolsSession | null = null;
  #context: number | null = null;
  /** The function in the current document that takes messages. */
  #receiver: string | null = null;
  #outbox: ShellMessage[] = [];

  constructor(listeners: LinkListeners) {
    this.#listeners = listeners;
  }

  get hasDocument(): boolean {
    return this.#receiver !== null;
  }

  /** `targetId` also names the main frame. Frames inside the page have no part in this. */
  connect({ session, targetId }: AttachedPage): void {
    this.#session = session;
    session.on("Runtime.executionContextCreated", ({ context: { id, auxData } }) => {
      if (auxData.frameId !== targetId || !auxData.isDefault) return;
      this.#context = id;
      this.#receiver = null;
    });
    session.on("Runtime.consoleAPICalled", ({ args: [mark, receiver], executionContextId }) => {
      if (mark?.value !== RECEIVER_MARK || executionContextId !== this.#context) return;
      // Only the first: it comes from the shell's own script, before any other could run.
      if (this.#receiver || !receiver?.objectId) return;
      this.#receiver = receiver.objectId;
      this.#listeners.onDocument();
      for (const message of this.#outbox.splice(0)) this.send(message);
    });
    session.on("Runtime.bindingCalled", ({ name, payload, executionContextId }) => {
      if (name !== PAGE_BINDING || executionContextId !== this.#context) return;
      const receiver = this.#receiver;
      const message = readMessage(payload);
      if (message) this.#listeners.onMessage(message, (answer) => this.#deliver(receiver, answer));
    });
  }

  /** Messages arrive in the order sent. Between two documents they wait for the next. */
  send(message: ShellMessage): void {
    if (this.#receiver) this.#deliver(this.#receiver, message);
    else this.#outbox.push(message);
  }

  close(): void {
    this.#session = null;
    this.#receiver = null;
    this.#outbox = [];
  }

  #deliver(receiver: string | null, message: ShellMessage): void {
    if (receiver === null) return;
    this.#session?.send("Runtime.callFunctionOn", {
      objectId: receiver,
      functionDeclaration: "function (text) { this(text); }",
      arguments: [{ value: JSON.stringify(message) }],
      silent: true,
    });
  }
}

/** Null for what the shell's own script in the page does not send. */
function readMessage(text: string): PageMessage | null {
  try {
    return PageMessageSchema.parse(JSON.parse(text));
  } catch {
    return null;
  }
}
