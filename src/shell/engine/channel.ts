import type { Channel, RequestHandler, RequestSender, Unsubscribe } from "../contract";

type MessageListener = Parameters<Channel["listen"]>[1];

/** Dispatches the requests and messages of all pages. */
export class RequestChannel implements Channel {
  readonly #handlers = new Map<string, RequestHandler>();
  readonly #listeners = new Map<string, Set<MessageListener>>();

  handle: Channel["handle"] = (name, handler) => {
    if (this.#handlers.has(name)) throw new Error(`The request "${name}" has a handler already.`);
    this.#handlers.set(name, handler);
  };

  removeHandler(name: string): void {
    this.#handlers.delete(name);
  }

  listen(name: string, listener: MessageListener): Unsubscribe {
    const listeners = this.#listeners.get(name) ?? new Set();
    this.#listeners.set(name, listeners);
    const entry: MessageListener = (sender, argument) => listener(sender, argument);
    listeners.add(entry);
    return () => listeners.delete(entry);
  }

  async request(sender: RequestSender, name: string, argument: unknown): Promise<unknown> {
    const handler = this.#handlers.get(name);
    if (!handler) throw new Error(`Nothing handles the request "${name}".`);
    return handler(sender, argument);
  }

  message(sender: RequestSender, name: string, argument: unknown): void {
    for (const listener of [...(this.#listeners.get(name) ?? [])]) listener(sender, argument);
  }
}
