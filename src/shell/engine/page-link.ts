import type { AttachedPage } from "./browser";
import type { DevToolsSession } from "./devtools-connection";
import { type PageMessage, PageMessageSchema, RECEIVER_MARK, type ShellMessage } from "./page-script";

export const PAGE_BINDING = "__lanternquillBinding";

interface LinkListeners {
  /** `answer` only reaches the document that sent the message, not one that has replaced it. */
  readonly onMessage: (message: PageMessage, answer: (message: ShellMessage) => void) => void;
  /** A new document can receive messages. Those sent by this listener arrive first. */
  readonly onDocument: () => void;
}

/** Exchanges messages with the document that the page currently shows. */
export class PageLink {
  readonly #listeners: LinkListeners;
  #session: DevToolsSession | null = null;
  #context: number | null = null;
  /** Object id of the function in the current document that receives messages. */
  #receiver: string | null = null;
  #outbox: ShellMessage[] = [];

  constructor(listeners: LinkListeners) {
    this.#listeners = listeners;
  }

  get hasDocument(): boolean {
    return this.#receiver !== null;
  }

  /** `targetId` is also the id of the main frame. Other frames are ignored. */
  connect({ session, targetId }: AttachedPage): void {
    this.#session = session;
    session.on("Runtime.executionContextCreated", ({ context: { id, auxData } }) => {
      if (auxData.frameId !== targetId || !auxData.isDefault) return;
      this.#context = id;
      this.#receiver = null;
    });
    session.on("Runtime.consoleAPICalled", ({ args: [mark, receiver], executionContextId }) => {
      if (mark?.value !== RECEIVER_MARK || executionContextId !== this.#context) return;
      // Only the first one is genuine: it comes from the shell's own script, which runs before any other.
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

  /** Messages arrive in the order sent. While the page loads a new document, they are queued for it. */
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

/** Returns null if the message doesn't have the format of the shell's own script. */
function readMessage(text: string): PageMessage | null {
  try {
    return PageMessageSchema.parse(JSON.parse(text));
  } catch {
    return null;
  }
}
