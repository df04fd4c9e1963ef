import type { Notifier, Unsubscribe } from "./contract";

/** Calls its listeners for each event. If a listener throws, the others are still called. */
export class NoticeBoard<Notices> implements Notifier<Notices> {
  readonly #listeners = new Map<keyof Notices, Set<(notice: never) => void>>();

  on<Name extends keyof Notices>(name: Name, listener: (notice: Notices[Name]) => void): Unsubscribe {
    const listeners = this.#listeners.get(name) ?? new Set();
    this.#listeners.set(name, listeners);
    // A new function for each subscription, so that the same listener can subscribe twice.
    const entry = (notice: never) => listener(notice);
    listeners.add(entry);
    return () => listeners.delete(entry);
  }

  tell<Name extends keyof Notices>(name: Name, notice: Notices[Name]): void {
    for (const listener of [...(this.#listeners.get(name) ?? [])]) {
      try {
        listener(notice as never);
      } catch (error) {
        queueMicrotask(() => {
          throw error;
        });
      }
    }
  }
}
