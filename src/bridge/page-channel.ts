/** The shell passes this to the bridge script before any page script runs. */
export interface PageChannel {
  /** Sends a request. Rejects if the main process's handler throws. */
  invoke(name: string, argument?: unknown): Promise<unknown>;
  /** Sends a one-way message, which gets no reply. */
  send(name: string, argument?: unknown): void;
  /** Listens to pushes, which arrive in the order sent. Returns a function that ends the subscription. */
  on(name: string, listener: (payload: unknown) => void): () => void;
}

declare global {
  var __lanternquillPageChannel: PageChannel | undefined;
}

/** Returns the raw channel and deletes the global, so that page code can't use it. */
export function takePageChannel(): PageChannel {
  const channel = globalThis.__lanternquillPageChannel;
  delete globalThis.__lanternquillPageChannel;
  if (channel === undefined) {
    throw new Error("The shell gave this page no channel to the main process.");
  }
  return channel;
}
