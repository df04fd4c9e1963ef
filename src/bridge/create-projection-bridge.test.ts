/*
 * Drives the projection bridge through a scripted channel, pushing messages to it as the main
 * process would and recording what it sends. The tests cover subscriptions, the checked
 * acknowledgement request and the one-way menu message.
 */
import { expect, test, vi } from "vitest";
import { scriptedPageChannel } from "../../tests/builders/page-channel";
import { projectionSnapshot } from "../../tests/builders/snapshots";
import {
  CLOSE_CONTROLS_MENU_PUSH,
  PROJECTION_SNAPSHOT_PUSH,
  PROJECTION_WINDOW_REQUESTS,
} from "../common/contract/requests/projection-window-requests";
import { createProjectionBridge } from "./create-projection-bridge";

test("an invalid snapshot is ignored and the next one is used", () => {
  const { channel, push } = scriptedPageChannel();
  const bridge = createProjectionBridge(channel);
  const [first, second] = [vi.fn(), vi.fn()];
  const endFirst = bridge.onSnapshot(first);
  bridge.onSnapshot(second);
  const snapshot = projectionSnapshot();

  // Neither listener sees this push, and both subscriptions survive it.
  push(PROJECTION_SNAPSHOT_PUSH.name, { ...snapshot, revision: undefined });
  push(PROJECTION_SNAPSHOT_PUSH.name, snapshot);
  endFirst();
  // Ending the first subscription must leave the second alone, so only the second listener gets
  // revision 8.
  push(PROJECTION_SNAPSHOT_PUSH.name, { ...snapshot, revision: 8 });

  expect(first.mock.calls).toEqual([[snapshot]]);
  expect(second.mock.calls).toEqual([[snapshot], [{ ...snapshot, revision: 8 }]]);
});

test("a listener that was ended by another one isn't called for the same push", () => {
  const { channel, push } = scriptedPageChannel();
  const bridge = createProjectionBridge(channel);
  const second = vi.fn();
  // `endSecond` is read when the push arrives, by which time it is set. This listener has to
  // subscribe first, so that it runs before the one it ends.
  bridge.onSnapshot(() => endSecond());
  const endSecond = bridge.onSnapshot(second);
  push(PROJECTION_SNAPSHOT_PUSH.name, projectionSnapshot());
  expect(second).not.toHaveBeenCalled();
});

test("an acknowledgement waits for the main process and ignores the reply", async () => {
  const { channel, sent } = scriptedPageChannel(() => ({ ok: true }));
  const bridge = createProjectionBridge(channel);
  const acknowledgement = { revision: 7, mode: "cue", cueIndex: 1, viewportFit: "fit" } as const;
  // The channel replies with an object, but the caller only learns that the reply came.
  await expect(bridge.acknowledgeRender(acknowledgement)).resolves.toBeUndefined();
  // A negative revision fails validation before sending, so `sent` holds just the first
  // acknowledgement.
  await expect(bridge.acknowledgeRender({ ...acknowledgement, revision: -1 })).rejects.toThrow();
  expect(sent).toEqual([
    { name: PROJECTION_WINDOW_REQUESTS.acknowledgeRender.name, argument: acknowledgement },
  ]);
});

test("the controls menu is only open if the page sends exactly true", () => {
  const { channel, sent, push } = scriptedPageChannel();
  const bridge = createProjectionBridge(channel);
  bridge.setControlsMenuOpen(true);
  // A truthy value isn't enough: "yes" is sent as false.
  bridge.setControlsMenuOpen("yes" as unknown as boolean);
  expect(sent.map(({ argument }) => argument)).toEqual([true, false]);

  const close = vi.fn();
  bridge.onCloseControlsMenu(close);
  push(CLOSE_CONTROLS_MENU_PUSH.name, "anything");
  // The listener is called once and without arguments, so the pushed "anything" doesn't reach the
  // page.
  expect(close.mock.calls).toEqual([[]]);
});
