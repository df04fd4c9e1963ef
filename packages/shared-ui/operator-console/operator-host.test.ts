// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { liveShow } from "./operator-console.test-data";
import { createOperatorHost } from "./operator-host";

test("notifies each listener once, in order, after the new input can be read", () => {
  const store = createOperatorHost(liveShow());
  const next = liveShow();
  const calls: string[] = [];
  const first = () => {
    calls.push("first");
    // Checked from inside the notification: `update` has to store the new input before it calls a
    // listener.
    expect(store.host.state.current()).toBe(next.snapshot);
    expect(store.host.actions).toBe(next.actions);
  };
  const gone = vi.fn();
  const leave = store.host.state.subscribe(gone);
  store.host.state.subscribe(first);
  store.host.state.subscribe(() => calls.push("second"));
  // The listeners are a Set, so a repeated function is neither called twice nor moved behind
  // "second".
  store.host.state.subscribe(first);
  leave();
  // Unsubscribing again must change nothing.
  leave();

  store.update(next);
  expect(calls).toEqual(["first", "second"]);
  expect(gone).not.toHaveBeenCalled();
});
