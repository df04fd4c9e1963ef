/** What the shell hands to a bridge script, once, before any page script runs. */
export interface PageChannel {
  /** Rejects when the main process's handler throws. */
  invoke(name: string, argument?: unknown): Promise<unknown>;
  /** One-way: nothing waits for an answer. */
  send(name: string, argument?: unknown): void;
  /** Pushes arrive in the order sent. Returns the function that ends the subscription. */
  on(name: string, listener: (payload: unknown) => void): () => void;
}

declare global {
  var __lanternquillPageChannel: PageChannel | undefined;
}

/** The raw channel leaves the global scope here, so that page code never finds it. */
export function takePageChannel(): PageChannel {
  const channel = globalThis.__lanternquillPageChannel;
  delete globalThis.__lanternquillPageChannel;
  if (channel === undefined) {
    throw new Error("The shell gave this page no channel to the main process.");
  }
  return channel;
}
