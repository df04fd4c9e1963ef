import type { Notifier, Unsubscribe } from "./contract";

/** Tells its listeners what happened. One listener that throws does not keep the notice from the others. */
export class NoticeBoard<Notices> implements Notifier<Notices> {
  readonly #listeners = new Map<keyof Notices, Set<(notice: never) => void>>();

  on<Name extends keyof Notices>(name: Name, listener: (notice: Notices[Name]) => void): Unsubscribe {
    const listeners = this.#listeners.get(name) ?? new Set();
    this.#listeners.set(name, listeners);
    // Each subscription is its own, also when one function subscribes twice.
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
