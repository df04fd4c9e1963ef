/*
 * Records what a page sends and lets a test answer invocations and push events to listeners. Both
 * invoke and send add to one list, so their order is kept.
 */
import type { PageChannel } from "../../src/bridge/page-channel";

/** A page channel whose requests are answered by the test. */
export function scriptedPageChannel(answer: (name: string, argument: unknown) => unknown = () => undefined) {
  const sent: { name: string; argument: unknown }[] = [];
  const listeners = new Map<string, Set<(payload: unknown) => void>>();
  const channel: PageChannel = {
    async invoke(name, argument) {
      sent.push({ name, argument });
      return answer(name, argument);
    },
    send(name, argument) {
      sent.push({ name, argument });
    },
    on(name, listener) {
      // The wrapper gives each subscription its own identity, so a function registered twice is
      // called twice and removed separately.
      const ownListener = (payload: unknown) => listener(payload);
      listeners.set(name, (listeners.get(name) ?? new Set()).add(ownListener));
      return () => listeners.get(name)?.delete(ownListener);
    },
  };
  return {
    channel,
    sent,
    push(name: string, payload?: unknown) {
      // Iterates over a copy, so listeners may unsubscribe or subscribe during the push.
      for (const listener of [...(listeners.get(name) ?? [])]) listener(payload);
    },
  };
}
